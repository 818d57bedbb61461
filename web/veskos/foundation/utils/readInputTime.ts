import { toPageTime } from './toPageTime';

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

/** For so long after somebody else's change on the page, the operator cannot have seen it. */
export const REACTION_MS = 400;

/** The newest key of the desk: when it was pressed, and whether the page just follows it. @owner page */
const deskKey = { pressedAtMs: 0, isFollowed: false };

/** Follows a message of the command worker. Whatever that changes or begins was asked for when its key was pressed. */
export function followKey(sentAtMs: number, act: () => void): void {
  // The clock of the worker counts whole milliseconds, and no key may seem older than the one before it.
  deskKey.pressedAtMs = Math.max(deskKey.pressedAtMs, toPageTime(sentAtMs));
  deskKey.isFollowed = true;
  try {
    act();
  } finally {
    deskKey.isFollowed = false;
  }
}

/** Gives the moment of the press that the page is just following, at the page itself or at the desk. */
export const readPressTime = () => readInputTime() ?? (deskKey.isFollowed ? deskKey.pressedAtMs : undefined);

/** When the last project has ended. @owner page */
let projectEndedAtMs = 0;

export function noteProjectEnd(): void {
  projectEndedAtMs = performance.now();
}

/** Whether a press was meant for a project that has ended since. Its numbers mean other things in the next one. */
export const isOfEndedProject = (pressedAtMs = readPressTime() ?? performance.now()) => pressedAtMs < projectEndedAtMs;

/** Gives the moment up to which the operator has seen what others had changed, at the press that the page is just following. */
export const readSeenTime = () => (readPressTime() ?? performance.now()) - REACTION_MS;
