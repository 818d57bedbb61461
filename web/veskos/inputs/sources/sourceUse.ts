import { isSameSource } from '../../device/sources/layerSource';
import { LayerTypeBit, type RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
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
