// The list changes with the device's report, so a refused request leaves nothing to take back.
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { failedReply, toFailure } from '../../api/client/serviceReply';
import { RATIO_SCALE } from '../../api/contract/fields';
import {
  deleteInterfaceCropSource,
  postInterfaceCropSource,
  putInterfaceCropSource,
} from '../../api/endpoints/interfaceSources';
import { isLinked } from '../../device/connectors/deviceInputs';
import { normalizeName } from '../../device/texts/names';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList, readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { CropRatios } from '../../foundation/types/source';
import type { LibrarySource } from './librarySource';
import { isSourceShownIn } from './sourceUse';

export const createCropSource = ({ sn, sourceId }: LibrarySource, name: string, crop: CropRatios) =>
  postInterfaceCropSource({ name, crop, cropIdObj: { sourceId } }, { sn }).then(toFailure);

export const updateCropSource = ({ sn, sourceId: cropId }: LibrarySource, name: string) =>
  putInterfaceCropSource({ cropId, name }, { sn }).then(toFailure);

/** Its layers would go black, so one that is on air stays. */
export const deleteCropSource = async (crop: LibrarySource) =>
  isSourceShownIn(RegionFlag.PGM, crop, readDeviceLayerList(crop.sn))
    ? failedReply('the cropped source is on air')
    : toFailure(await deleteInterfaceCropSource({ cropId: crop.sourceId }, { sn: crop.sn }));

/** `source` is the crop that is renamed, or the input of a new one. Shared inputs have their own set of names. */
export function findCropNameFlaw(name: string, source: LibrarySource): MessageId | undefined {
  if (!name.trim()) return 'confit-name-empty-error';
  const ownId = source.sourceType === LayerSourceType.crop ? source.sourceId : undefined;
  const isTaken = readDeviceInterfaceList(source.sn)
    .filter((input) => isLinked(input) === Boolean(source.isShared))
    .flatMap(({ crops }) => crops ?? [])
    .some((crop) => crop.cropId !== ownId && normalizeName(crop.name) === normalizeName(name));
  return isTaken ? 'common-name-repeat-msg' : undefined;
}

/** The edges are rounded, not the sizes, so that a crop which ends at the border does not pass it. */
export function toCropRatios({ x, y, width, height }: Rectangle, input: Size): CropRatios {
  const across = (pixels: number) => Math.round((pixels / input.width) * RATIO_SCALE);
  const down = (pixels: number) => Math.round((pixels / input.height) * RATIO_SCALE);
  const [xRatio, yRatio] = [across(x), down(y)];
  return { xRatio, yRatio, widthRatio: across(x + width) - xRatio, heightRatio: down(y + height) - yRatio };
}
