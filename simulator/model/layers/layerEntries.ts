import { isObject } from '../../../web/common/isRecord';
import type { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { getLayer } from './findLayers';
import { reportLayers } from './layerReports';

export interface LayerEntry {
  layerId: number;
  sn?: string;
}

export type DeviceRequest<Body> = Step & { device: DeviceState; body: Body };

/** Refuses an entry for another device. Ids of layers repeat, so it would change another layer than it means. */
export function requireOwnEntry({ baseInfo }: DeviceState, { sn }: { sn?: string }): void {
  if (sn && sn !== baseInfo.sn) refuse(`an entry for ${sn} was sent to ${baseInfo.sn}`);
}

export function getEntryLayer(device: DeviceState, entry: LayerEntry): LayerRecord {
  requireOwnEntry(device, entry);
  return getLayer(device, entry.layerId);
}

export const requireUnlocked = (layer: LayerRecord) =>
  layer.isLock ? refuse(`layer ${layer.layerId} is locked`) : layer;

/** Applies each entry to its layer, and gives the changed layers. */
export function writeEntries<Entry extends LayerEntry>(
  { device, body }: DeviceRequest<Entry[]>,
  write: (layer: LayerRecord, entry: Entry) => void,
): LayerRecord[] {
  return body.map((entry) => {
    const layer = getEntryLayer(device, entry);
    write(layer, entry);
    return layer;
  });
}

/** Makes a handler for a field that entry, layer and report all have under the same name. */
export const setsField =
  <Field extends keyof LayerRecord>(field: Field, tag: DeviceReportTag) =>
  (request: DeviceRequest<(LayerEntry & Record<Field, unknown>)[]>): void => {
    const layers = writeEntries(request, (layer, entry) => overlay(layer, { [field]: entry[field] }));
    reportLayers(request, request.device, tag, layers, (layer) => ({ [field]: layer[field] }));
  };

/** Makes a handler for a field that the layer keeps in its `general`. */
export const setsGeneralField =
  <Field extends keyof LayerRecord['general']>(field: Field, tag: DeviceReportTag) =>
  (request: DeviceRequest<(LayerEntry & Record<Field, unknown>)[]>): void => {
    const layers = writeEntries(request, ({ general }, entry) => overlay(general, { [field]: entry[field] }));
    reportLayers(request, request.device, tag, layers, ({ general }) => ({ [field]: general[field] }));
  };

/** Writes what was sent into a record, at every depth. Fields that the record lacks are dropped, as on a device. */
export function overlay(record: object, sent: object): void {
  const fields = record as Record<string, unknown>;
  for (const [name, value] of Object.entries(sent)) {
    if (!Object.hasOwn(fields, name)) continue;
    const held = fields[name];
    if (isObject(held) && isObject(value)) overlay(held, value);
    else if (typeof held === typeof value && !isObject(held)) fields[name] = value;
  }
}
