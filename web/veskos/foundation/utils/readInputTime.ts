/** These events follow from a press, and have the time at which the page made them. */
const FOLLOWING: readonly string[] = ['blur', 'focus', 'focusin', 'focusout', 'beforeinput', 'input'];

/** When a pointer or a key last went down. */
let pressedAtMs: number | undefined; // @owner page

for (const type of ['pointerdown', 'keydown'])
  globalThis.window?.addEventListener(
    type,
    ({ timeStamp }) => {
      pressedAtMs = timeStamp;
    },
    true,
  );

/**
 * Gives the moment of the click, touch or key that the page is just following, by the clock of `performance`. A busy page
 * follows it later. A field that is left for a key of the desk has what was typed before.
 */
export function readInputTime(): number | undefined {
  const input = globalThis.event;
  if (!input || !('view' in input)) return undefined;
  return FOLLOWING.includes(input.type) ? pressedAtMs : input.timeStamp;
}
