import { isSameSource } from '../../device/sources/layerSource';
import { LayerTypeBit, type RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import type { LiveBkgItem } from '../../foundation/types/source';
import { DEVICE_SOURCES } from '../../layers/lookups/layerPicture';

const holdsSource = (shown: SourceReference, source: SourceReference, liveBkgs: readonly LiveBkgItem[]) =>
  shown.sourceType === LayerSourceType.liveBKG &&
  liveBkgs.some(
    (item) =>
      item.id === shown.sourceId &&
      item.sourceList.some(({ id, type }) => isSameSource(source, { sourceId: id, sourceType: type })),
  );

/**
 * Whether a region shows a source. `layers` and `liveBkgs` are those of the source's device; without the latter, only
 * layers that show the source itself count. A window of the multiviewer puts nothing on air.
 */
export const isSourceShownIn = (
  region: RegionFlag,
  source: SourceReference,
  layers: readonly LayerRecord[] = [],
  liveBkgs: readonly LiveBkgItem[] = [],
) =>
  layers.some(
    ({ enable, layerIdObj, source: shown }) =>
      layerIdObj.sceneType === region &&
      enable !== OnOff.off &&
      layerIdObj.type !== LayerTypeBit.mvr &&
      (isSameSource(source, shown.general) || holdsSource(shown.general, source, liveBkgs)),
  );

/** Whether an input is shown, whole, in a part or as a cell of a merged source. All lists are those of its device. */
export const isInputShownIn = (
  region: RegionFlag,
  { interfaceId, crops }: Pick<InterfaceRecord, 'interfaceId' | 'crops'>,
  layers: readonly LayerRecord[] | undefined,
  interfaces: readonly InterfaceRecord[] = [],
  liveBkgs: readonly LiveBkgItem[] = [],
): boolean =>
  [
    ...[LayerSourceType.input, ...DEVICE_SOURCES].map((sourceType) => ({ sourceId: interfaceId, sourceType })),
    ...crops.map(({ cropId }) => ({ sourceId: cropId, sourceType: LayerSourceType.crop })),
    ...interfaces.flatMap((one) =>
      one.mosaicSourceList?.some(({ id }) => id === interfaceId)
        ? { sourceId: one.interfaceId, sourceType: LayerSourceType.splice }
        : [],
    ),
  ].some((source) => isSourceShownIn(region, source, layers, liveBkgs));
