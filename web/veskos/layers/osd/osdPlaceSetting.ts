import { putLayersOsdComponent } from '../../api/endpoints/layers';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { layerSetting, sendEach } from '../attributes/layerSetting';

/**
 * The place of a picture over a programme, as a setting. To the device it is no window of a layer, and has a request of
 * its own.
 */
export const osdPlaceSetting = layerSetting('window', {
  tag: DeviceReportTag.layerOsdTag,
  send: sendEach(putLayersOsdComponent, ({ layerId, window }) => ({ layerId, changedValue: { position: window } })),
});
