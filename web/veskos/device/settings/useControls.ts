import { useCallback, useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import type { BindFieldAttr } from '../../../kit/form/section';
import type { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import type { MidiBindAttribute } from '../../foundation/types/deskConfig';
import { boundControls, controlMoves, getOfferedAttributes, type MovedValue, offerToControls } from './deskControls';

type BindControls = (binds: readonly { unique: string }[], onFail?: () => void) => void;

/** Gives the controls that are bound, and the function that asks for them. An empty list frees them all. */
export function useControlBindings(
  preConditions: readonly UiContextArea[],
  type: ConsoleFunctionType,
  isEnabled = true,
): [bound: readonly MidiBindAttribute[], bindControls: BindControls] {
  const { list } = useStore(boundControls);
  const fail = useRef<() => void>(undefined);
  const where = useRef({ preConditions, type });
  where.current = { preConditions, type };
  useEffect(() => controlMoves.on('refused', () => fail.current?.()), []);

  const bindControls = useCallback<BindControls>(
    (binds, onFail) => {
      if (!isEnabled) return;
      fail.current = onFail;
      offerToControls({ ...where.current, binds });
    },
    [isEnabled],
  );
  return [list, bindControls];
}

interface OfferAttributes {
  /** Offers these values in place of the last ones, or beside them. */
  setAttributes(attributes: readonly BindFieldAttr[], replace?: boolean): void;
  /** Changes some of the offered values. A value above its new maximum is moved down to that maximum. */
  updateAttributes(changes: readonly (Partial<BindFieldAttr> & { unique: string })[]): void;
}

/** Calls back for every value that a control has moved. Gives the function that tells the controls of other changes. */
export function useControlValues(onMove: (move: MovedValue) => void, isEnabled = true): OfferAttributes {
  const latest = useRef(onMove);
  latest.current = onMove;
  useEffect(() => (isEnabled ? controlMoves.on('move', (move) => latest.current(move)) : undefined), [isEnabled]);
  return OFFER_ATTRIBUTES;
}

const OFFER_ATTRIBUTES: OfferAttributes = {
  setAttributes(attributes, replace = true) {
    const given = new Set(attributes.map(({ unique }) => unique));
    const kept = replace ? [] : getOfferedAttributes().filter(({ unique }) => !given.has(unique));
    offerToControls({ attrs: [...kept, ...attributes] });
  },
  updateAttributes(changes) {
    const attrs = getOfferedAttributes().map((attribute) => {
      const change = changes.find(({ unique }) => unique === attribute.unique);
      if (!change) return attribute;
      const next = { ...attribute, ...change };
      return { ...next, value: change.max === undefined ? next.value : Math.min(next.value, next.max) };
    });
    offerToControls({ attrs });
  },
};
