// Remembers orphans. An orphan is a device's share of a preset that has been deleted on another device. The device
// still has it, but it is no preset any more: only half of the look would go on air.

const orphans = new Set<string>();

const nameOf = (sn: string, guid: string) => `${sn} ${guid}`;

/** Marks a share for as long as the page lives. A preset that is saved later has another guid. */
export const markOrphan = (sn: string, guid: string) => void orphans.add(nameOf(sn, guid));

export const isOrphan = (sn: string, { guid }: { guid: string }) => orphans.has(nameOf(sn, guid));
