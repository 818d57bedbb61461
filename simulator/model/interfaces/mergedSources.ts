/*
 * Keeps merged sources as input records in the device's interface list, told apart by their slot
 * and by the mosaic id as their connector. A request with parts makes or updates such a record,
 * and one without parts removes it. Everything that can be refused here is checked before the
 * record is made or changed, and the reports go out last.
 */
import type { Size } from '../../../web/common/geometry/shapes';
import type { Body } from '../../../web/veskos/api/contract/index';
import { InterfaceCategory, InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import { refreshLayerSources } from '../layers/layerReports';
import { reportEcho } from '../nodes/echo';
import { releaseInputs } from '../nodes/releaseInterfaces';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState } from '../state';
import type { Asked } from './changeInterfaces';
import { createInterface } from './createInterface';
import { FULL_HD } from './factorySettings';
import { forgetLostSources } from './forgetLostSources';
import { getInput } from './lookups';
import { reportInterfaces } from './reportInterfaces';
import { setSignal } from './signal';
import { toTiming } from './timings';

/** The slot of merged sources. No card has it, so they are not taken for connectors. */
const MERGED_SLOT = 201;

/** The largest width that a layer can show. */
const MOST_WIDTH = 4096;
const MOST_HEIGHT = 2160;

type Merging = Body<'PUT interface/mosaic-source'>;

const findMerged = ({ interfaceList }: DeviceState, mosaicId: number) =>
  interfaceList.find(({ interfaceIdObj: place }) => place.slotId === MERGED_SLOT && place.connectorId === mosaicId);

function measure(sources: Merging['sources']): Size {
  // The size runs from the origin to the farthest right and lower edges. Two parts of 1920 by 1080
  // at x 0 and x 1920 give 3840 by 1080. An empty list gives -Infinity, which exceeds no limit.
  const width = Math.max(...sources.map(({ position }) => position.x + position.width));
  const height = Math.max(...sources.map(({ position }) => position.y + position.height));
  return { width, height };
}

/** Whether a merged source would become larger than the layers that show it can take. */
export function exceedsLayers(device: DeviceState, { mosaicId, sources }: Merging): boolean {
  const merged = findMerged(device, mosaicId);
  const { width, height } = measure(sources);
  // One side over its limit is enough, but exactly 4096 by 2160 still fits. Without a layer that
  // shows the merged source, its size does not matter here.
  return (
    (width > MOST_WIDTH || height > MOST_HEIGHT) &&
    device.layerList.some(({ source }) => source.general.sourceId === merged?.interfaceId)
  );
}

/** Merges inputs into one source, an input of its own that is as large as its parts together. Without parts it goes. */
export function mergeSources(step: Asked<Merging>): void {
  const { device, body } = step;
  const { mosaicId: connectorId, name, sources } = body;
  const known = findMerged(device, connectorId);
  if (sources.length === 0) {
    dissolve(step, known ?? refuse(`no merged source ${connectorId}`));
    return;
  }
  const parts = sources.map(({ interfaceId }) => getInput(device, interfaceId));
  const [first = refuse('a merged source needs inputs')] = parts;
  // The lookup returns the records of the list themselves, so an input named twice is one object
  // in the set and makes it smaller than the list.
  if (new Set(parts).size < parts.length) refuse('an input can fill one part only');
  // The source's own record is left out, so that it can keep its name when its parts change.
  const others = device.interfaceList.filter((record) => record !== known);
  requireFreeName(
    name,
    others.map(({ general }) => general.name),
  );

  // A known source keeps its record and its id, so layers that refer to it by id still find it. A
  // new one raises lastSourceId first: after 1010 it gets 1011.
  const merged =
    known ??
    createInterface(
      device.baseInfo,
      { slotId: MERGED_SLOT, modelId: first.auxiliaryInfo.connectorInfo.subCardModelId },
      {
        interfaceId: ++device.lastSourceId,
        connectorId,
        type: InterfaceType.MosaicSource,
        category: InterfaceCategory.Input,
        alias: `Mosaic ${connectorId}`,
      },
    );
  if (!known) device.interfaceList.push(merged);
  merged.general.name = name;
  merged.mosaicSourceList = sources.map(({ interfaceId, position }) => ({ id: interfaceId, pos: position }));
  // The measured width and height come last and replace those of FULL_HD, whose other values stay.
  setSignal(merged, 'good', toTiming({ ...FULL_HD, ...measure(sources) }));
  reportInterfaces(step, device);
  if (!known) reportEcho(step, device);
  refreshLayerSources(step, device);
}

function dissolve(step: Asked<unknown>, merged: InterfaceRecord): void {
  const { device } = step;
  releaseInputs(step, device, [merged]);
  // The record leaves the list after its release and before forgetLostSources, which then sees a
  // list without it.
  device.interfaceList = device.interfaceList.filter((record) => record !== merged);
  forgetLostSources(step, device);
  reportEcho(step, device);
  reportInterfaces(step, device);
}
