// Numbers the times of devices and projects, so that whoever waits finds out that its own one has ended. `owners.ts` says
// when that is. This knows no store, so the page of the small devices can send its changes in the console's way.

/** How often each device has ended, by its serial number, and the project, which has none. */
const endCounts = new Map<string, number>();

/** Numbers what a device, or without one the project, holds until it ends. Its ids mean other things afterwards. */
export const termOf = (sn = '') => endCounts.get(sn) ?? 0;

export const endTerm = (sn: string) => void endCounts.set(sn, termOf(sn) + 1);

/**
 * Says from now on whether a device, or without one the project, is still the same. Whoever waits or repeats asks this
 * before each request.
 */
export function lasting(sn?: string): () => boolean {
  const term = termOf(sn);
  return () => termOf(sn) === term;
}

/**
 * Names a device for the requests of one action, as in `putPictureGeneral(picture, device)`. None of them is sent any more
 * once it has ended.
 */
export const lastingDevice = (sn: string) => ({ sn, isStillMeant: lasting(sn) });

/** Says from now on whether the project and all of these devices are still the same. */
export function lastingOn(snList: readonly string[]): () => boolean {
  const areSame = ['', ...snList].map((sn) => lasting(sn));
  return () => areSame.every((isSame) => isSame());
}

/** Says from now on whether nothing at all has ended, for whoever does not know which devices a change is for. */
export function lastingAll(): () => boolean {
  const terms = new Map(endCounts);
  return () => [...endCounts].every(([sn, count]) => terms.get(sn) === count);
}
