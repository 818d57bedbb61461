import * as v from 'valibot';
import { id, onOff } from '../../../web/veskos/api/contract/fields';
import { LayerFreezeEvent } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { reportBaseInfo } from '../deviceStatus';
import { incident } from '../incident';
import { getLayer } from './findLayers';
import { reportScreenResources } from './layerReports';

export const LAYER_INCIDENTS = {
  /**
   * Sets the largest number of layers on each card. Layers beyond it stay. The number stands in the feature
   * description, which the console reads again because of the new version of the device's data.
   */
  layerLimit: incident(v.object({ count: id }), (step, device, { count }) => {
    device.maxLayersPerScreen = count;
    device.baseInfo.dataVersion = `layers ${count}`;
    reportBaseInfo(step, device);
    reportScreenResources(step, device);
  }),

  /** The device freezes a layer or lets it run again. */
  layerFreeze: incident(v.object({ layerId: id, isFreeze: onOff }), ({ report }, device, { layerId, isFreeze }) => {
    getLayer(device, layerId).general.isFreeze = isFreeze;
    const eventType = isFreeze ? LayerFreezeEvent.freeze : LayerFreezeEvent.unfreeze;
    report(device, DeviceReportTag.layerFreezeEventTag, [{ eventType, layerId }]);
  }),
};
