import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { buildFaderKnobStateMap, setBindingActive } from '../../../kit/controls/faderKnobBadge';
import { BindingMarksContext, KnobBoardContext } from '../../../kit/form/knobBoard';
import type { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import { createKnobPanel } from './knobPanel';
import { useControlBindings, useControlValues } from './useControls';

interface KnobScopeProps {
  /** The kind of functions that a desk configuration can bind here. */
  type: ConsoleFunctionType;
  /** The areas of the page in which the operator is. */
  preConditions: readonly UiContextArea[];
  children: ReactNode;
}

/**
 * Lends the fields of all sections inside to the knobs and faders of the desk. It goes around what is in view together,
 * such as the sections of a tab.
 */
export function KnobScope({ type, preConditions, children }: KnobScopeProps) {
  const [bound, bindControls] = useControlBindings(preConditions, type);
  const { setAttributes } = useControlValues((move) => panel.move(move));
  const [active, setActive] = useState<ReadonlySet<string>>(new Set());
  const [panel] = useState(() =>
    createKnobPanel({
      ...{ bindControls, setAttributes },
      onActive: (unique, isActive) =>
        setActive((before) => {
          if (before.has(unique) === isActive) return before;
          return new Set(isActive ? [...before, unique] : [...before].filter((other) => other !== unique));
        }),
    }),
  );
  const place = String([type, ...preConditions]);
  useEffect(() => panel.open(), [panel, place]);

  const marks = useMemo(
    () => [...active].reduce((all, unique) => setBindingActive(all, unique, true), buildFaderKnobStateMap(bound)),
    [bound, active],
  );
  return (
    <KnobBoardContext value={panel}>
      <BindingMarksContext value={marks}>{children}</BindingMarksContext>
    </KnobBoardContext>
  );
}
