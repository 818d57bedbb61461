import { useMemo } from 'react';
import { create } from 'zustand';
import { type BindingMarks, buildFaderKnobStateMap, setBindingActive } from '../../../../kit/controls/faderKnobBadge';
import { ControlKind, KnobPushRodIndex } from '../../../../veskos/foundation/enums/desk';
import type { PageMessageId } from '../../../messages/lookup';
import { DeskUseType } from '../../../model/enums';
import type { LayerFunction } from '../attributes/useLayerFunctions';

const { pushRod1, pushRod2, pushRod3, pushRod4 } = KnobPushRodIndex;

export const FADERS = [pushRod1, pushRod2, pushRod3, pushRod4] as const;

export type FaderIndex = (typeof FADERS)[number];

/** What is written under a fader that moves this. The first part of a border's widths says that they are such. */
export const FUNCTION_TITLES: Readonly<Record<LayerFunction, readonly ('X' | 'Y' | PageMessageId)[]>> = {
  x: ['X'],
  y: ['Y'],
  width: ['edit-layer-attr-layer-width'],
  height: ['edit-layer-attr-layer-height'],
  hWidth: ['layer-attr-border', 'edit-layer-attr-layer-width'],
  vWidth: ['layer-attr-border', 'edit-layer-attr-layer-height'],
};

export const isLayerFunction = (name: string | undefined): name is LayerFunction =>
  name !== undefined && Object.hasOwn(FUNCTION_TITLES, name);

interface FaderBindings {
  useType: DeskUseType;
  /** What each fader moves. */
  bindings: Readonly<Partial<Record<FaderIndex, LayerFunction>>>;
  /** While configuring, this fader gets what is clicked next. */
  selected?: FaderIndex;
  /** A fader is moving this. */
  moved?: LayerFunction;
}

/** What the faders below the canvas move, for as long as the window is open. */
export const useFaderBindings = create<FaderBindings>(() => ({
  useType: DeskUseType.useModel,
  bindings: { [pushRod1]: 'x', [pushRod2]: 'y', [pushRod3]: 'width', [pushRod4]: 'height' },
}));

/** Lays a function on a fader. It leaves the one that it was on, so that no two faders fight over a value. */
export const bindFader = (index: FaderIndex, key: LayerFunction) =>
  useFaderBindings.setState(({ bindings }) => {
    const others = Object.entries(bindings).filter(([at, bound]) => Number(at) !== index && bound !== key);
    return { bindings: { ...Object.fromEntries(others), [index]: key } };
  });

/** Where the knobs stand, in per cent. They are still there when the operator comes back to the tab. */
export const faderPositions = new Map<FaderIndex, number>();

/** The marks of the fields that a fader moves. */
export function useBindingMarks(): BindingMarks {
  const bindings = useFaderBindings((state) => state.bindings);
  const moved = useFaderBindings((state) => state.moved);
  return useMemo(() => {
    const toControl = ([index, unique]: [string, LayerFunction]) => ({
      ...{ unique, type: ControlKind.pushRod, index: Number(index) },
    });
    return setBindingActive(buildFaderKnobStateMap(Object.entries(bindings).map(toControl)), moved, true);
  }, [bindings, moved]);
}
