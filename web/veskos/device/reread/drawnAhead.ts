type IsAhead = (sn: string) => boolean;

/** How many gestures on settings are drawn ahead of each device, by serial number. @owner request */
const gestureCounts = new Map<string, number>();
const sources = new Set<IsAhead>([(sn) => (gestureCounts.get(sn) ?? 0) > 0]);

/** Keeps these devices from being read again until a gesture on their settings is over and answered. */
export function holdRereadsUntil(snList: readonly string[], settled: Promise<unknown>): void {
  const count = (step: number) => {
    for (const sn of new Set(snList)) gestureCounts.set(sn, (gestureCounts.get(sn) ?? 0) + step);
  };
  count(1);
  void settled.then(() => count(-1));
}

/**
 * Keeps a device from being read again while `isAhead` gives true for it. The page is ahead of a device when it shows a
 * change that the device has not answered yet, and a reading would take this change off the display. Returns a function
 * that ends this.
 */
export function holdRereadsWhile(isAhead: IsAhead): () => void {
  sources.add(isAhead);
  return () => void sources.delete(isAhead);
}

/** Whether the page is ahead of this device, so that the device must not be read. */
export const isDrawnAhead = (sn: string) => [...sources].some((isAhead) => isAhead(sn));
