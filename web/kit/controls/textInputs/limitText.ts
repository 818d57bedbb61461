import { sliceByMeasure } from '../textWidth';

export interface TextLimit {
  /** The length that fits, in the units of `measure`. It is infinite for a field without a limit. */
  limit: number;
  measure: (text: string) => number;
  /** The patterns of what is removed. */
  patterns: readonly RegExp[];
  /** Whether the selection that a paste replaces counts as room for it. */
  pasteFreesSelection: boolean;
  pasteKeepsLineBreaks: boolean;
}

export interface TextEdit {
  text: string;
  caret: number;
}

/** A text and the part of it that is about to be replaced. */
export interface TextSelection {
  text: string;
  start: number;
  end: number;
}

export function limitTypedText({ text, caret }: TextEdit, rules: TextLimit): TextEdit {
  const filtered = filterText(text, rules);
  const accepted = sliceByMeasure(filtered, 0, rules.limit, rules.measure);
  return { text: accepted, caret: Math.max(0, Math.min(caret - (text.length - filtered.length), accepted.length)) };
}

/** Inserts what an input method has composed. Only that is cut, and never the text around it. */
export function insertComposedText(selection: TextSelection, composed: string, rules: TextLimit): TextEdit {
  return insert(selection, filterText(composed, rules), roomInPlaceOf(selection, rules), rules);
}

/** Inserts what is pasted. Only that is cut, never the text around it. Gives nothing when there is no room. */
export function insertPastedText(selection: TextSelection, pasted: string, rules: TextLimit): TextEdit | undefined {
  const addition = filterText(pasted.replace(/\r\n?|\n/g, rules.pasteKeepsLineBreaks ? '\n' : ''), rules);
  const room = roomInPlaceOf(selection, rules);
  if (rules.measure(addition) <= room) return insert(selection, addition, room, rules);

  const unused = rules.limit - rules.measure(selection.text);
  const allowed = rules.pasteFreesSelection && unused >= 0 ? room : unused;
  return allowed > 0 ? insert(selection, addition, allowed, rules) : undefined;
}

/** The `maxLength` for the browser, which counts units: enough to type all the remaining room as narrow characters. */
export function nativeLimitOf(text: string, { limit, measure }: TextLimit): number | undefined {
  return Number.isFinite(limit) ? Math.max(0, limit - measure(text) + text.length) : undefined;
}

function filterText(text: string, { patterns }: TextLimit): string {
  return patterns.reduce((rest, pattern) => rest.replace(pattern, ''), text);
}

function roomInPlaceOf({ text, start, end }: TextSelection, { limit, measure }: TextLimit): number {
  return limit - measure(text.slice(0, start) + text.slice(end));
}

function insert({ text, start, end }: TextSelection, addition: string, room: number, rules: TextLimit): TextEdit {
  const head = text.slice(0, start) + sliceByMeasure(addition, 0, room, rules.measure);
  return { text: head + text.slice(end), caret: head.length };
}
