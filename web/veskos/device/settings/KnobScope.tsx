import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { buildFaderKnobStateMap, setBindingActive } from '../../../kit/controls/faderKnobBadge';
import { BindingMarksContext, KnobBoardContext } from '../../../kit/form/knobBoard';
import type { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import { boundControls, controlMoves, offerToControls } from './deskControls';
import { createKnobPanel } from './knobPanel';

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
  const bound = useStore(boundControls, ({ list }) => list);
  const where = useRef({ preConditions, type });
  where.current = { preConditions, type };
  const [active, setActive] = useState<ReadonlySet<string>>(new Set());
  const [panel] = useState(() =>
    createKnobPanel({
      bindControls: (binds) => offerToControls({ ...where.current, binds }),
      setAttributes: (attrs) => offerToControls({ attrs }),
      onActive: (unique, isActive) =>
        setActive((before) => {
          if (before.has(unique) === isActive) return before;
          return new Set(isActive ? [...before, unique] : [...before].filter((other) => other !== unique));
        }),
    }),
  );
  useEffect(() => controlMoves.on('move', panel.move), [panel]);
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
