import { isSameSource } from '../../device/sources/layerSource';
import { LayerTypeBit, type RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';

/** `layers` are those of the source's device. A window of the multiviewer puts nothing on air. */
export const isSourceShownIn = (region: RegionFlag, source: SourceReference, layers: readonly LayerRecord[] = []) =>
  layers.some(
    ({ enable, layerIdObj, source: shown }) =>
      layerIdObj.sceneType === region &&
      enable !== OnOff.off &&
      layerIdObj.type !== LayerTypeBit.mvr &&
      isSameSource(source, shown.general),
  );

/** Whether an input is shown, whole or in a part. */
export const isInputShownIn = (
  region: RegionFlag,
  { interfaceId, crops }: Pick<InterfaceRecord, 'interfaceId' | 'crops'>,
  layers: readonly LayerRecord[] | undefined,
): boolean =>
  [
    { sourceId: interfaceId, sourceType: LayerSourceType.input },
    ...crops.map(({ cropId }) => ({ sourceId: cropId, sourceType: LayerSourceType.crop })),
  ].some((source) => isSourceShownIn(region, source, layers));
