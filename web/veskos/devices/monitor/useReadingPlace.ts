import { useRef, useState } from 'react';

/** The number of the first row at the start. Rows that come above it count downwards from there, and never reach 0. */
const FIRST = 1_000_000_000;

/**
 * Keeps the rows of a virtual list under the eyes of its reader while others come above them. At the top of the list
 * the new ones are shown instead. Gives properties of that list. `subject` says what is listed: with another one, there
 * is no place to keep.
 */
export function useReadingPlace<Row>(rows: readonly Row[], nameOf: (row: Row) => string, subject: string) {
  const isAtTop = useRef(true);
  const top = useRef(0);
  const [shown, show] = useState({ rows, subject, first: FIRST });
  let { first } = shown;
  if (shown.rows !== rows) {
    const read = isAtTop.current || shown.subject !== subject ? undefined : shown.rows[top.current];
    const at = read ? rows.findIndex((row) => nameOf(row) === nameOf(read)) : -1;
    if (at >= 0) first -= at - top.current;
    show({ rows, subject, first });
  }
  return {
    firstItemIndex: first,
    atTopStateChange(isThere: boolean): void {
      isAtTop.current = isThere;
    },
    rangeChanged({ startIndex }: { startIndex: number }): void {
      top.current = startIndex - first;
    },
  };
}
