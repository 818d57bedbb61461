import { toast } from '../../../kit/toast/toast';
import { readAnswer } from '../../api/changes/confirmChange';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { deletePicture } from '../../api/endpoints/pictures';
import { putSystemAuxiliaryQueryResourceId } from '../../api/endpoints/system';
import { lastingDevice } from '../../api/stores/terms';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { isPictureSourceType } from '../../device/sources/sourceKinds';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { PictureType, ResourceCategory } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceLayerList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../foundation/types/layer';
import { useEditorStore } from '../layerEditorStore';
import { listLiveBkgParts } from '../lookups/shownSources';

export interface PictureUse {
  isUsed: boolean;
  /** The screens that show the picture. They are only known when a single picture was asked for. */
  screenNames: readonly string[];
}

/**
 * Asks a device whether layers that are switched on show these pictures. Of a live background it may only know that a
 * layer shows it, so the pictures in these are looked up here.
 */
export async function findPicturesInUse(sn: string, pictureIds: readonly number[]): Promise<PictureUse | Failure> {
  const reply = await putSystemAuxiliaryQueryResourceId(
    pictureIds.map((resoureId) => ({ resourceType: ResourceCategory.imageType, resoureId })),
    { sn },
  );
  if (!isSuccess(reply)) return reply;
  const named = reply.data
    .flatMap(({ useList }) => useList)
    .flatMap(({ type, id }) => (type === ResourceCategory.layerType ? id : []));
  const isPicture = ({ sourceType, sourceId }: SourceReference) =>
    isPictureSourceType(sourceType) && pictureIds.includes(sourceId);
  const users = readDeviceLayerList(sn).filter(
    ({ layerId, enable, source }) =>
      enable !== OnOff.off && (named.includes(layerId) || listLiveBkgParts({ sn, source }).some(isPicture)),
  );
  const screenIds = new Set(users.map(({ layerIdObj }) => layerIdObj.attachScreenId));
  const screens = readDeviceScreenList(sn);
  const nameOf = (id: number) => screens.find(({ screenId }) => screenId === id)?.general.name ?? '';
  return { isUsed: users.length > 0, screenNames: pictureIds.length === 1 ? [...screenIds].map(nameOf) : [] };
}

/**
 * Whether the operator is told of a picture's use. In the gallery of backgrounds, use counts only while the activated
 * screen shows its background.
 */
function isUseShown(sn: string, kind: PictureType): boolean {
  const { activatedScreen, layerList } = useEditorStore.getState();
  return (
    kind !== PictureType.BKG ||
    layerList.some(
      ({ sn: holder, enable, layerIdObj: { type, screenGuid, sceneType } }) =>
        holder === sn &&
        type === LayerTypeBit.bkg &&
        enable === OnOff.on &&
        screenGuid === activatedScreen?.guid &&
        sceneType === activatedScreen.sceneType,
    )
  );
}

export interface DeleteQuestion {
  text: string;
  /** Whether the operator is told that the pictures are in use. They can be deleted nevertheless. */
  saysUse: boolean;
}

/** Words the question before a deletion. It may have to say that the pictures are in use, whatever the screen shows. */
export function askToDelete(
  sn: string,
  kind: PictureType,
  count: number,
  use: PictureUse,
  mustSayUse = isUseShown(sn, kind),
): DeleteQuestion {
  if (use.isUsed && mustSayUse) {
    const screenName = use.screenNames.join(',');
    const id = screenName ? 'picture-used-del-tip' : 'pictures-used-del-tip';
    return { text: formatMessage({ id }, { screenName }), saysUse: true };
  }
  const id = count > 1 ? 'picture-is-delete-selected-picture' : 'picture-is-delete-selected-picture-rm-s';
  return { text: formatMessage({ id }), saysUse: false };
}

/**
 * Deletes pictures. Gives the reason when they stay: a device may keep some, and some may have come into use meanwhile.
 */
export async function deletePictures(
  sn: string,
  pictureIds: readonly number[],
  { saysUse }: DeleteQuestion,
): Promise<Failure | string | undefined> {
  const device = lastingDevice(sn);
  const use = saysUse ? undefined : await findPicturesInUse(sn, pictureIds);
  if (use && 'code' in use) return use;
  if (use?.isUsed) return formatMessage({ id: 'gallery-delete-now-used' });
  const request = deletePicture({ pictureIds: [...pictureIds] }, device);
  const isDeleted = () => readDevicePictureList(sn).every(({ pictureId }) => !pictureIds.includes(pictureId));
  const failure = await confirmOnDevices([sn], DeviceStoreKey.pictureList, request, isDeleted);
  if (failure) return failure;
  const keptCount = (await readAnswer(request))?.length ?? 0;
  if (keptCount > 0) return formatMessage({ id: 'gallery-delete-kept' }, { count: keptCount });
  toast.success(formatMessage({ id: 'success-msg4' }));
  return undefined;
}
