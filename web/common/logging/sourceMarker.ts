/** Where a marker may stand: behind the message, or behind the message and one detail. */
const MARKER_PLACES = [1, 2];

/** Takes the `{ __source }` record, which names the calling code, out of a call's arguments. */
export function extractSourceMarker(args: unknown[]): { source?: string; nextArgs: unknown[] } {
  for (const place of MARKER_PLACES) {
    const text = (args[place] as { __source?: unknown } | null | undefined)?.__source;
    if (typeof text !== 'string' || !text.trim()) continue;

    const nextArgs = args.toSpliced(place, 1);
    // An `undefined` before the marker only filled the place of the detail.
    if (nextArgs.length === place && nextArgs.at(-1) === undefined) nextArgs.pop();
    return { source: text.trim(), nextArgs };
  }
  return { nextArgs: args };
}
