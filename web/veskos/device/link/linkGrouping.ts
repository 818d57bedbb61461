import { toggleEntry } from '../../../common/toggleEntry';
import { ownedBy } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';
import { maxCountOfLink } from './linkGroups';

/** The devices that are ticked in the list of devices while a Link group is put together there. */
export const linkGroupingAtom = ownedBy(
  'project',
  createAtom<readonly string[] | undefined>('link-grouping', undefined),
);

/** The devices with which the page of the Link groups is to open the editor of a new group. */
export const newLinkGroupAtom = ownedBy(
  'project',
  createAtom<readonly string[] | undefined>('new-link-group', undefined),
);

/** Adds a device to a new group, or takes it out. A group has room for two, and a third device replaces the first. */
export function toggleMember(snList: readonly string[], sn: string): readonly string[] {
  return toggleEntry(snList, sn).slice(-maxCountOfLink);
}
