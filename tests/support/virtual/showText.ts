import type { Side, Step } from './Stage';

/** A show as one line, such as `own.save(3) +0 | own.cut(0) +40`: by whom, what, its lot, and the time until the next. */
export const writeShow = (steps: readonly Step[]) =>
  steps.map(({ by, name, lot, waitMs }) => `${by}.${name}(${lot}) +${waitMs}`).join(' | ');

export const readShow = (line: string): Step[] =>
  line.split(' | ').map((text) => {
    const [, by, name = '', lot, waitMs] = /^(\w+)\.(\w+)\((\d+)\) \+(\d+)$/.exec(text.trim()) ?? [];
    if (!by) throw new Error(`This is no step of a show: ${text}`);
    return { by: by as Side, name, lot: Number(lot), waitMs: Number(waitMs) };
  });

export interface KnownShow {
  line: string;
  /** What still goes wrong in it. Without this the show must go well. */
  fault?: string;
}

/** Reads a list of shows, each with ` ! ` and its fault behind it for as long as that is not mended. */
export const readKnownShows = (text: string): KnownShow[] =>
  text
    .split('\n')
    .filter((line) => line.trim() && !line.startsWith('#'))
    .map((entry) => {
      const [line = '', fault] = entry.split(' ! ');
      return { line, fault };
    });
