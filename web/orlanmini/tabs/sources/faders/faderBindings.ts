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

/** The names that are written under the faders. For the widths of a border, the first part says so. */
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
  /** The fader that gets the next function that is clicked, while the faders are configured. */
  selected?: FaderIndex;
  /** The function that a fader is moving. */
  moved?: LayerFunction;
}

/** What the faders below the canvas move, for as long as the window is open. */
export const useFaderBindings = create<FaderBindings>(() => ({
  useType: DeskUseType.useModel,
  bindings: { [pushRod1]: 'x', [pushRod2]: 'y', [pushRod3]: 'width', [pushRod4]: 'height' },
}));

/** Binds a function to a fader. It leaves the fader that it was on, so that no two move the same value. */
export const bindFader = (index: FaderIndex, key: LayerFunction) =>
  useFaderBindings.setState(({ bindings }) => {
    const others = Object.entries(bindings).filter(([at, bound]) => Number(at) !== index && bound !== key);
    return { bindings: { ...Object.fromEntries(others), [index]: key } };
  });

/** Where the knobs stand, in per cent. They are kept for when the operator comes back to the tab. */
export const faderPositions = new Map<FaderIndex, number>();

/** Gives the marks of the fields that a fader moves. */
export function useBindingMarks(): BindingMarks {
  const bindings = useFaderBindings((state) => state.bindings);
  const moved = useFaderBindings((state) => state.moved);
  return useMemo(() => {
    const toControl = ([index, unique]: [string, LayerFunction]) => ({
      unique,
      type: ControlKind.pushRod,
      index: Number(index),
    });
    return setBindingActive(buildFaderKnobStateMap(Object.entries(bindings).map(toControl)), moved, true);
  }, [bindings, moved]);
}
