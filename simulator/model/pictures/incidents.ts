import * as v from 'valibot';
import { onOff } from '../../../web/veskos/api/contract/fields';
import { GalleryState } from '../../../web/veskos/foundation/enums/source';
import { TransferStatus } from '../../../web/veskos/foundation/enums/tasks';
import { incident } from '../incident';
import { endTransfer } from './transfers';

export const PICTURE_INCIDENTS = {
  /** The gallery loads its pictures, as after a start, until this is switched off again. */
  galleryLoading: incident(v.object({ isLoading: onOff }), (_step, device, { isLoading }) => {
    device.galleryState = isLoading ? GalleryState.loading : GalleryState.ready;
  }),

  /** The running import or capture fails. */
  pictureTransferFailure: incident(v.object({}), (step, device) => endTransfer(step, device, TransferStatus.failure)),
};
