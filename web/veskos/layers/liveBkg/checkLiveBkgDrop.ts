import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { hasInterlacedLiveBkgSource } from './interlacedLiveBkgs';

/** Finds the reason why the background of a screen cannot show this live background. Each belongs to one screen. */
export function checkLiveBkgDrop({ sn, sourceId }: { sn: string; sourceId: number }, screenGuid: string) {
  const item = readDeviceLiveBkgSourceList(sn).find(({ id }) => id === sourceId);
  if (item?.screenGuid !== screenGuid) return 'source-drop-unsupported' satisfies MessageId;
  return hasInterlacedLiveBkgSource(item, sn) ? ('livebkg-interlaced-not-supported' satisfies MessageId) : undefined;
}
