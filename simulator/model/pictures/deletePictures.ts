/*
 * Removes pictures from the gallery and then from the layers that use them. An incoming picture is
 * cancelled first, so the list is read as the transfer leaves it. Reports follow the change of the
 * list, and the layers are refreshed last, when the deleted pictures can no longer be found.
 */
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { TransferStatus } from '../../../web/veskos/foundation/enums/tasks';
import { refreshLayerSources, reportLayers } from '../layers/layerReports';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { requireGalleryReady } from './gallery';
import { endTransfer, getIncomingId } from './transfers';

/**
 * Deletes pictures, and gives the ids of those that stay. Layers that showed a deleted one are empty afterwards. To
 * name an incoming picture cancels its transfer.
 */
export function deletePictures(step: Step, device: DeviceState, askedIds: number[]): number[] {
  requireGalleryReady(device);
  if (askedIds.some((id) => id === getIncomingId(device))) endTransfer(step, device, TransferStatus.cancelled);

  // Ids that the device does not hold drop out without a refusal. With pictures 1, 2 and 3, of
  // which 2 is the kept one, asking for 2, 3 and 9 deletes 3 and returns 2.
  const heldIds = device.pictureList.map(({ pictureId }) => pictureId).filter((id) => askedIds.includes(id));
  const keptIds = heldIds.filter((id) => id === device.keptPictureId);
  const deletedIds = heldIds.filter((id) => !keptIds.includes(id));
  if (deletedIds.length === 0) return keptIds;

  device.pictureList = device.pictureList.filter(({ pictureId }) => !deletedIds.includes(pictureId));
  const deleted = deletedIds.map((pictureId) => ({ pictureId }));
  step.report(device, DeviceReportTag.pictureDeleteTag, deleted);
  refreshLayerSources(step, device);

  // An OSD layer names its picture inside its own settings, so the reference is removed there and
  // reported under the OSD tag.
  const osdLayers = device.layerList.filter(({ osd }) =>
    deletedIds.some((id) => id === osd?.osdInfo.picture?.pictureId),
  );
  for (const { osd } of osdLayers) delete osd?.osdInfo.picture;
  reportLayers(step, device, DeviceReportTag.layerOsdTag, osdLayers, ({ osd }) => ({ osd }));
  return keptIds;
}
