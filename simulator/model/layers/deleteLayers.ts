import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { findCutLayer, isBackground } from './findLayers';
import { reportLayerPairs, reportLayerSwitches, reportScreenResources } from './layerReports';
import { removeLayers } from './regionLayers';

/** Deletes layers. A fill layer takes its cut layer along, and a background layer is only switched off. */
export function deleteLayers(step: Step, device: DeviceState, layers: readonly LayerRecord[]): void {
  const backgrounds = layers.filter((layer) => isBackground(layer) && layer.enable);
  for (const layer of backgrounds) layer.enable = OnOff.off;
  reportLayerSwitches(step, device, backgrounds);

  const doomed = layers
    .filter((layer) => !isBackground(layer))
    .flatMap((layer) => [layer, findCutLayer(device, layer) ?? layer]);
  if (doomed.length === 0) return;
  step.report(device, DeviceReportTag.deleteLayerTag, removeLayers(device, doomed));

  const unpaired = device.layerList.filter((layer) => layer.cutId && !findCutLayer(device, layer));
  for (const fill of unpaired) {
    fill.cutId = 0;
    fill.cutFill.enable = OnOff.off;
  }
  reportLayerPairs(step, device, unpaired);
  reportScreenResources(step, device);
}
