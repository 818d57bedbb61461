import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { putPictureGeneral } from '../../api/endpoints/pictures';
import { putSystemAuxiliaryQueryResourceName } from '../../api/endpoints/system';
import { lastingDevice } from '../../api/stores/terms';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { ResourceCategory } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';

/** Gives a picture another name, unless another picture has it. */
export async function renameGalleryPicture(
  sn: string,
  pictureId: number,
  name: string,
): Promise<Failure | string | undefined> {
  const device = lastingDevice(sn);
  const resourceType = ResourceCategory.imageType;
  const reply = await putSystemAuxiliaryQueryResourceName([{ resourceType, resourceName: name }], device);
  if (!isSuccess(reply)) return reply;
  // A device may also tell of layers, screens and the like with this name, which a picture can share.
  const isTaken = reply.data.some(({ useList }) =>
    useList.some(({ id, type }) => type === resourceType && id !== pictureId),
  );
  if (isTaken) return formatMessage({ id: 'common-name-repeat-msg' });
  return confirmOnDevices([sn], DeviceStoreKey.pictureList, putPictureGeneral({ pictureId, name }, device), () =>
    readDevicePictureList(sn).some((picture) => picture.pictureId === pictureId && picture.general.name === name),
  );
}
