import * as v from 'valibot';
import { id, onOff } from '../../../web/veskos/api/contract/fields';
import { GalleryState, PictureType } from '../../../web/veskos/foundation/enums/source';
import { TransferStatus } from '../../../web/veskos/foundation/enums/tasks';
import { incident } from '../incident';
import { getCapacity } from './gallery';
import { endTransfer } from './transfers';

export const PICTURE_INCIDENTS = {
  /** The gallery loads its pictures, as after a start, until this is switched off again. */
  galleryLoading: incident(v.object({ isLoading: onOff }), (_step, device, { isLoading }) => {
    device.galleryState = isLoading ? GalleryState.loading : GalleryState.ready;
  }),

  /** Other data takes the space for pictures, but for this rest. */
  littlePictureSpace: incident(v.object({ freeMB: id }), (_step, device, { freeMB }) => {
    device.otherDataMB = 0;
    const free = [PictureType.BKG, PictureType.OSD].map((type) => getCapacity(device, type).freeCapacity);
    device.otherDataMB = Math.max(Math.min(...free) - freeMB, 0);
  }),

  /** The device keeps one picture at every deletion. */
  pictureKept: incident(v.object({ pictureId: id }), (_step, device, { pictureId }) => {
    device.keptPictureId = pictureId;
  }),

  /** The running import or capture fails. */
  pictureTransferFailure: incident(v.object({}), (step, device) => endTransfer(step, device, TransferStatus.failure)),
};
