import type { Body } from '../../../web/veskos/api/contract/index';
import { InterfaceCategory, InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { refreshLayerSources } from '../layers/layerReports';
import { refuse } from '../Refusal';
import type { Asked } from './changeInterfaces';
import { createInterface } from './createInterface';
import { FULL_HD } from './factorySettings';
import { getInput } from './lookups';
import { reportInterfaces } from './reportInterfaces';
import { setSignal } from './signal';
import { toTiming } from './timings';

/** No card has this slot, so a merged source is not taken for a connector. */
const MERGED_SLOT = 201;

/** A merged source is an input of its own, as large as its parts together. */
export function mergeSources(step: Asked<Body<'PUT interface/mosaic-source'>>): void {
  const { device, body } = step;
  const { mosaicId: connectorId, name, sources } = body;
  const [first = refuse('a merged source needs inputs')] = sources.map(({ interfaceId }) =>
    getInput(device, interfaceId),
  );
  let merged = device.interfaceList.find(
    ({ interfaceIdObj: place }) => place.slotId === MERGED_SLOT && place.connectorId === connectorId,
  );
  if (!merged) {
    merged = createInterface(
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
    device.interfaceList.push(merged);
  }
  const width = Math.max(...sources.map(({ position }) => position.x + position.width));
  const height = Math.max(...sources.map(({ position }) => position.y + position.height));
  merged.general.name = name;
  setSignal(merged, 'good', toTiming({ ...FULL_HD, width, height }));
  reportInterfaces(step, device);
  refreshLayerSources(step, device);
}
