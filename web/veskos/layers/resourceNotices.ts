import type { RegionFlag } from '../foundation/enums/deviceData';
import { createAtom } from '../foundation/stores/atom';
import type { DeviceKey } from '../foundation/types/deviceKey';

export interface NoticeTarget {
  guid: string;
  screenScene: RegionFlag;
}

export interface ResourceErrorMessage {
  /** In the operator's language. */
  msg: string;
  /** The outputs that lack resources, by interface id. */
  overResourceOutputs: readonly DeviceKey[];
  /** Without it the notice stays until it is hidden. */
  closeTimeMs?: number;
}

export type ResourceNotice = NoticeTarget & ResourceErrorMessage;

/** At most one for each window of the canvas. */
export const resourceNoticesAtom = createAtom<readonly ResourceNotice[]>('resource-notices', []);

/** Says on a screen's window why a change does not fit. No message hides what is said there. */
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
