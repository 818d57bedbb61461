import { type Failure, isSuccess, toFailure } from '../../api/client/serviceReply';
import { putPictureGeneral } from '../../api/endpoints/pictures';
import { putSystemAuxiliaryQueryResourceName } from '../../api/endpoints/system';
import { ResourceCategory } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';

/** Gives a picture another name, unless another picture has it. */
export async function renameGalleryPicture(
  sn: string,
  pictureId: number,
  name: string,
): Promise<Failure | string | undefined> {
  const resourceType = ResourceCategory.imageType;
  const reply = await putSystemAuxiliaryQueryResourceName([{ resourceType, resourceName: name }], { sn });
  if (!isSuccess(reply)) return reply;
  // A device may also tell of layers, screens and the like with this name, which a picture can share.
  const isTaken = reply.data.some(({ useList }) =>
    useList.some(({ id, type }) => type === resourceType && id !== pictureId),
  );
  if (isTaken) return formatMessage({ id: 'common-name-repeat-msg' });
  return toFailure(await putPictureGeneral({ pictureId, name }, { sn }));
}
