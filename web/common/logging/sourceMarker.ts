/** A marker follows the message, or the message and one data argument. */
const MARKER_PLACES = [1, 2];

/** Takes a `{ __source }` record out of a call's arguments, message first. It names the calling code. */
export function extractSourceMarker(args: unknown[]): { source?: string; nextArgs: unknown[] } {
  for (const place of MARKER_PLACES) {
    const text = (args[place] as { __source?: unknown } | null | undefined)?.__source;
    if (typeof text !== 'string' || !text.trim()) continue;

    const nextArgs = args.toSpliced(place, 1);
    // An absent value before a closing marker only kept the marker in its place.
    if (nextArgs.length === place && nextArgs.at(-1) === undefined) nextArgs.pop();
    return { source: text.trim(), nextArgs };
  }
  return { nextArgs: args };
}
