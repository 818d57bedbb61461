import { ownedBy } from '../api/stores/owners';
import type { RegionFlag } from '../foundation/enums/deviceData';
import { createAtom } from '../foundation/stores/atom';
import type { DeviceKey } from '../foundation/types/deviceKey';

export interface NoticeTarget {
  guid: string;
  screenScene: RegionFlag;
}

export interface ResourceErrorMessage {
  /** The text, in the operator's language. */
  msg: string;
  /** The outputs that lack resources, by interface id. */
  overResourceOutputs: readonly DeviceKey[];
  /** The time after which the notice disappears. Without it, the notice stays until it is hidden. */
  closeTimeMs?: number;
}

export type ResourceNotice = NoticeTarget & ResourceErrorMessage;

/** The notices that the canvas shows. Each region of a screen has at most one. */
export const resourceNoticesAtom = ownedBy('project', createAtom<readonly ResourceNotice[]>('resource-notices', []));

/**
 * Shows on a region of a screen why a change does not fit there. Without a message, the notice that is shown there
 * disappears.
 */
export function setErrMsgVisible(message: ResourceErrorMessage | undefined, { guid, screenScene }: NoticeTarget): void {
  remove((other) => other.guid === guid && other.screenScene === screenScene);
  if (!message) return;
  const notice = { ...message, guid, screenScene };
  resourceNoticesAtom.set([...resourceNoticesAtom.get(), notice]);
  if (message.closeTimeMs) setTimeout(() => remove((other) => other === notice), message.closeTimeMs);
}

function remove(isMeant: (notice: ResourceNotice) => boolean): void {
  const notices = resourceNoticesAtom.get();
  if (notices.some(isMeant)) resourceNoticesAtom.set(notices.filter((notice) => !isMeant(notice)));
}
