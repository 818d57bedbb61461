import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { getScreenResources } from './assessLayers';
import { isBackground } from './findLayers';
import { setLayerSource } from './layerSources';

export function reportLayerList({ report }: Step, device: DeviceState): void {
  report(device, DeviceReportTag.layerListTag, { list: device.layerList });
}

/** Reports the resources of all screens, under both names that the console reads: `resources` and `resourceList`. */
export function reportScreenResources({ report }: Step, device: DeviceState): void {
  const entries = device.screenList.map((screen) => {
    const entry = getScreenResources(device, screen);
    return { ...entry, resourceList: [{ screenId: entry.screenId, resources: entry.resources }] };
  });
  report(device, DeviceReportTag.screenResourceTag, entries);
}

/** Makes a change with its reports, and reports the resources of the cards when these have changed. */
export function withResourceReport(step: Step, device: DeviceState, change: () => void): void {
  const readFigures = () => JSON.stringify(device.screenList.map((screen) => getScreenResources(device, screen)));
  const before = readFigures();
  change();
  if (readFigures() !== before) reportScreenResources(step, device);
}

/** Reports layers, each with its id and what `tell` picks. Without layers there is no report. */
export function reportLayers(
  { report }: Step,
  device: DeviceState,
  tag: DeviceReportTag,
  layers: readonly LayerRecord[],
  tell: (layer: LayerRecord) => object = () => ({}),
): void {
  const entries = [...new Set(layers)].map((layer) => ({ layerId: layer.layerId, ...tell(layer) }));
  if (entries.length > 0) report(device, tag, entries);
}

/** Renews what layers know of their sources, after an input, a crop, a picture or a screen was renamed or deleted. */
export function refreshLayerSources(step: Step, device: DeviceState): void {
  const capacities = device.layerList.map(({ general }) => general.capacity);
  const changed = device.layerList.filter((layer) => {
    const before = JSON.stringify(layer.source);
    setLayerSource(device, layer, layer.source.primary);
    return JSON.stringify(layer.source) !== before;
  });
  reportLayerSources(step, device, changed);
  const resized = device.layerList.filter(({ general }, at) => general.capacity !== capacities[at]);
  reportLayerResources(step, device, resized);
  if (resized.length > 0) reportScreenResources(step, device);
}

export function reportLayerResources(step: Step, device: DeviceState, layers: readonly LayerRecord[]): void {
  reportLayers(
    step,
    device,
    DeviceReportTag.layerResourceTag,
    layers,
    ({ general: { capacity, resource, interfaces } }) => ({
      capacity,
      resource,
      interfaces,
    }),
  );
}

/** Reports which layers are on. Background layers have a tag of their own. */
export function reportLayerSwitches(step: Step, device: DeviceState, layers: readonly LayerRecord[]): void {
  const tell = ({ enable }: LayerRecord) => ({ enable });
  const others = layers.filter((layer) => !isBackground(layer));
  reportLayers(step, device, DeviceReportTag.layerEnableTag, others, tell);
  reportLayers(step, device, DeviceReportTag.selectBkgLayerTag, layers.filter(isBackground), tell);
}

export function reportLayerSources(step: Step, device: DeviceState, layers: readonly LayerRecord[]): void {
  reportLayers(step, device, DeviceReportTag.layerSourceTag, layers, ({ source }) => ({ source }));
}

export function reportLayerPairs(step: Step, device: DeviceState, layers: readonly LayerRecord[]): void {
  const tell = ({ cutFill, cutId, fillId }: LayerRecord) => ({ cutFill, cutId, fillId });
  reportLayers(step, device, DeviceReportTag.layerCutFillSwitchTag, layers, tell);
}
