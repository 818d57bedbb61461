// Crops of inputs. The list changes with the device's report, so a refused request leaves nothing to take back.
import { type ChangeReply, type Failure, failedReply } from '../../api/client/serviceReply';
import {
  deleteInterfaceCropSource,
  postInterfaceCropSource,
  putInterfaceCropSource,
} from '../../api/endpoints/interfaceSources';
import { lastingDevice } from '../../api/stores/terms';
import { isLinked } from '../../device/connectors/inputGroups';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { findSourceInterface } from '../../device/sources/findSourceInterface';
import { isSameSource } from '../../device/sources/layerSource';
import { normalizeName } from '../../device/texts/names';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LayerSourceType, ResourceCategory } from '../../foundation/enums/source';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { CropRatios } from '../../foundation/types/source';
import { noteSourceChange } from '../../layers/actions/sourceChanges';
import { isResourceNameDuplicated } from './isResourceNameDuplicated';
import type { LibrarySource } from './librarySource';
import { isSourceShownIn } from './sourceUse';

const listCrops = (sn: string) => readDeviceInterfaceList(sn).flatMap(({ crops }) => crops ?? []);

const confirmCrops = (
  sn: string,
  request: Promise<ChangeReply>,
  isDone: (crops: ReturnType<typeof listCrops>) => boolean,
) => confirmOnDevices([sn], DeviceStoreKey.interfaceList, request, () => isDone(listCrops(sn)));

export async function createCropSource(input: LibrarySource, name: string, crop: CropRatios) {
  const { sn, sourceId } = input;
  const device = lastingDevice(sn);
  return (
    (await refuseTakenName(input, name)) ??
    confirmCrops(sn, postInterfaceCropSource({ name, crop, cropIdObj: { sourceId } }, device), (crops) =>
      crops.some((one) => one.name === name && one.cropIdObj.sourceId === sourceId),
    )
  );
}

export async function updateCropSource(crop: LibrarySource, name: string) {
  const { sn, sourceId: cropId } = crop;
  const device = lastingDevice(sn);
  return (
    (await refuseTakenName(crop, name)) ??
    confirmCrops(sn, putInterfaceCropSource({ cropId, name }, device), (crops) =>
      crops.some((one) => one.cropId === cropId && one.name === name),
    )
  );
}

/**
 * Gives a failure when the name is taken. The device is asked, as it may know of a crop that the page has not heard of
 * yet.
 */
async function refuseTakenName(source: LibrarySource, name: string): Promise<Failure | undefined> {
  const { sn, sourceId, sourceType } = source;
  const isTaken = await isResourceNameDuplicated({
    sn,
    name,
    type: ResourceCategory.cropSource,
    input: findSourceInterface(sourceId, sourceType, readDeviceInterfaceList(sn)),
    ownId: sourceType === LayerSourceType.crop ? sourceId : undefined,
  });
  return isTaken
    ? { code: ReplyCode.badParameter, message: formatMessage({ id: 'common-name-repeat-msg' }), data: '' }
    : undefined;
}

const MOST_CROPS = 16;

/** Says that an input takes no further crop, or nothing. */
export function findCropLimit({ sn, sourceId }: LibrarySource): string | undefined {
  const max = readDeviceXml(sn)?.feature()?.number('Features.CropSource.Max') ?? MOST_CROPS;
  const input = readDeviceInterfaceList(sn).find(({ interfaceId }) => interfaceId === sourceId);
  const isFull = (input?.crops?.length ?? 0) >= max;
  return isFull ? formatMessage({ id: 'source-splice-per-input-limit' }, { max }) : undefined;
}

/** Deletes a crop, unless it is on air: its layers would go black. */
export async function deleteCropSource(crop: LibrarySource) {
  const { sn, sourceId } = crop;
  if (isSourceShownIn(RegionFlag.PGM, crop, readDeviceLayerList(sn), readDeviceLiveBkgSourceList(sn)))
    return failedReply('the cropped source is on air');
  const answer = confirmCrops(sn, deleteInterfaceCropSource({ cropId: sourceId }, { sn }), (crops) =>
    crops.every(({ cropId }) => cropId !== sourceId),
  );
  const settled = answer.then((failure) => !failure);
  noteSourceChange(
    { settled, end: () => settled },
    (layer) => layer.sn === sn && isSameSource(crop, layer.source.general),
  );
  return answer;
}

/**
 * Why a crop cannot have this name. `source` is the crop that is renamed, or the input of a new one. The crops of
 * shared inputs have their own set of names.
 */
export function findCropNameFlaw(name: string, source: LibrarySource): MessageId | undefined {
  if (!name.trim()) return 'confit-name-empty-error';
  const ownId = source.sourceType === LayerSourceType.crop ? source.sourceId : undefined;
  const isTaken = readDeviceInterfaceList(source.sn)
    .filter((input) => isLinked(input) === Boolean(source.isShared))
    .flatMap(({ crops }) => crops ?? [])
    .some((crop) => crop.cropId !== ownId && normalizeName(crop.name) === normalizeName(name));
  return isTaken ? 'common-name-repeat-msg' : undefined;
}
