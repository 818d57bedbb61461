import { putLayersImageQuality } from '../../api/endpoints/layers';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { layerSetting } from './layerSetting';

/** The colour adjustments of layers as a setting. */
export const layerImageQualitySetting = layerSetting('imageQuality', {
  send: putLayersImageQuality,
  tag: DeviceReportTag.layerImageQualityTag,
});
