// Remembers orphans. An orphan is a device's share of a preset that has been deleted on another device. The device
// still has it, but it is no preset any more: only half of the look would go on air.

const orphans = new Set<string>();

const nameOf = (sn: string, guid: string) => `${sn} ${guid}`;

/** Marks a share until its device has deleted it, too. A preset that is saved later has another guid. */
export const markOrphan = (sn: string, guid: string) => void orphans.add(nameOf(sn, guid));

/** Takes the mark away, since a preset that is restored from a backup comes back with its old guid. */
export const forgetOrphan = (sn: string, guid: string) => void orphans.delete(nameOf(sn, guid));

/** Takes all marks of a device away, since what it holds after a backup or a project file was applied counts again. */
export function forgetOrphansOf(sn: string): void {
  for (const orphan of orphans) if (orphan.startsWith(nameOf(sn, ''))) orphans.delete(orphan);
}

export const isOrphan = (sn: string, { guid }: { guid: string }) => orphans.has(nameOf(sn, guid));
