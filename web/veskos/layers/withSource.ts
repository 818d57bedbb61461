import { type ReportedSource, withReportedSource } from '../device/layerRules/reportedSource';
import { readDeviceSnapshot } from '../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../foundation/types/layer';

/** Gives the layer with another source, named as this device names it today. */
export const withSource = (layer: LayerRecord, reported: ReportedSource, sn: string): LayerRecord =>
  withReportedSource(layer, reported, () => readDeviceSnapshot(sn));
