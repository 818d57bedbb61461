import { createContext, useContext, useEffect, useId } from 'react';
import type { BindingMarks } from '../controls/faderKnobBadge';
import type { FieldState } from './section';
import type { RowActions } from './useSection';

/** What knobs and faders need to know of a row. */
export interface KnobRow {
  state: Omit<FieldState, 'labelId' | 'mixed'>;
  actions: Pick<RowActions, 'turn' | 'release'>;
}

/** Gathers the rows of all sections below it, so that a desk's knobs can be bound to them together. */
export interface KnobBoard {
  put(section: string, rows: readonly KnobRow[]): void;
  remove(section: string): void;
}

export const KnobBoardContext = createContext<KnobBoard | undefined>(undefined);

/** The knobs and faders that are bound to the fields of the sections below. */
export const BindingMarksContext = createContext<BindingMarks>({});

export function useOnKnobBoard(rows: readonly KnobRow[]): void {
  const board = useContext(KnobBoardContext);
  const section = useId();
  useEffect(() => board?.put(section, rows));
  useEffect(() => () => board?.remove(section), [board, section]);
}
