import { createContext, useContext, useEffect, useId } from 'react';
import type { BindingMarks } from '../controls/faderKnobBadge';
import type { Row } from './useSection';

/** Gathers the rows of all sections below it, so that a desk's knobs can be bound to them together. */
export interface KnobBoard {
  put(section: string, rows: readonly Row[]): void;
  remove(section: string): void;
}

export const KnobBoardContext = createContext<KnobBoard | undefined>(undefined);

/** The knobs and faders that are bound to the fields of the sections below. */
export const BindingMarksContext = createContext<BindingMarks>({});

export function useOnKnobBoard(rows: readonly Row[]): void {
  const board = useContext(KnobBoardContext);
  const section = useId();
  useEffect(() => board?.put(section, rows));
  useEffect(() => () => board?.remove(section), [board, section]);
}
