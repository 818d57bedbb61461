// Remembers orphans. An orphan is a device's share of a preset that has been deleted on another device. The device
// still has it, but it is no preset any more: only half of the look would go on air.

import { ownedBy } from '../../api/stores/owners';

/** What a device holds after a backup or a project file was applied counts again. */
const orphans = ownedBy('device', new Set<string>());

const nameOf = (sn: string, guid: string) => `${sn} ${guid}`;

/** Marks a share until its device has deleted it, too. A preset that is saved later has another guid. */
export const markOrphan = (sn: string, guid: string) => void orphans.add(nameOf(sn, guid));

/** Takes the mark away, since a preset that is restored from a backup comes back with its old guid. */
export const forgetOrphan = (sn: string, guid: string) => void orphans.delete(nameOf(sn, guid));

export const isOrphan = (sn: string, { guid }: { guid: string }) => orphans.has(nameOf(sn, guid));
