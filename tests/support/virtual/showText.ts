import type { Side, Step } from './Stage';

/** Writes a show as one line, such as `own.save(3) +0 | own.cut(0) +40`: by whom, what, its lot, and the time after it. */
export const writeShow = (steps: readonly Step[]) =>
  steps.map(({ by, name, lot, waitMs }) => `${by}.${name}(${lot}) +${waitMs}`).join(' | ');

export const readShow = (line: string): Step[] =>
  line.split(' | ').map((text) => {
    const [, by, name = '', lot, waitMs] = /^(\w+)\.(\w+)\((\d+)\) \+(\d+)$/.exec(text.trim()) ?? [];
    if (!by) throw new Error(`This is no step of a show: ${text}`);
    return { by: by as Side, name, lot: Number(lot), waitMs: Number(waitMs) };
  });
