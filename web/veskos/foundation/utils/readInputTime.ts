/**
 * Gives the moment of the click, touch or key that the page is just following, by the clock of `performance`. A busy page
 * follows it later.
 */
export function readInputTime(): number | undefined {
  const input = globalThis.event;
  return input && 'view' in input ? input.timeStamp : undefined;
}
