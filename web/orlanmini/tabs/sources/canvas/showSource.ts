import { createQueue } from '../../../../common/createQueue';
import { toast } from '../../../../kit/toast/toast';
import { isSuccess } from '../../../../veskos/api/client/serviceReply';
import { isVideoLayer } from '../../../../veskos/device/layerRules/layerLookup';
import { changeNamed } from '../../../../veskos/device/reports/listChanges';
import type { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import type { LayerRecord, LayerSource } from '../../../../veskos/foundation/types/layer';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import type { SignalRecord } from '../../../sources/model/records';
import { toLayerSource } from '../sourceDrag';
import { areOffAir } from '../switcher/followFades';
import { fitsDevice } from '../switcher/layerSettings';
import { findLayerObstacle } from '../switcher/obstacles';
import { changeSection, doubtLayers, type SwitcherState, useSwitcherStore } from '../switcher/switcherStore';

/** Whether a source can be dropped on a layer. Logos, texts and backgrounds show no video, and take none. */
export const takesSources = (layer: LayerRecord) => isVideoLayer(layer) && !findLayerObstacle(layer);

const drawSource = (layerId: number, source: LayerSource) =>
  changeSection('layers', (old) =>
    changeNamed(old, 'layerId', [{ layerId }], (layer) => (layer.source === source ? layer : { ...layer, source })),
  );

/** Makes the changes one after the other, because a refusal puts back what was there before. */
const inTurn = createQueue();

/** Has a layer of a preview show a source from the list. */
export function showSource(layerId: number, signal: Partial<SignalRecord>): Promise<void> {
  // The state is that of the drop: until this change has its turn, the id may have gone to another layer.
  const atDrop = useSwitcherStore.getState();
  return inTurn(() => change(layerId, signal, atDrop));
}

async function change(
  layerId: number,
  signal: Partial<SignalRecord>,
  { device, exchanges }: SwitcherState,
): Promise<void> {
  /** Finds the layer, unless a take, a cut or the load of a preset has given its id to another. */
  function findLiving(): LayerRecord | undefined {
    const now = useSwitcherStore.getState();
    const layer = now.layers.find((one) => one.layerId === layerId);
    const guid = layer?.layerIdObj.screenGuid ?? '';
    return now.device?.sn === device?.sn && now.exchanges[guid] === exchanges[guid] ? layer : undefined;
  }

  const { sourceId, sourceType } = toLayerSource(signal);
  const asked = { sourceId, sourceType: Number(sourceType) as LayerSourceType };
  const body = [{ layerId, source: { general: asked } }];
  if (!device || !findLiving() || !(await fitsDevice('PUT system/auxiliary/assess/layers-source', device, body)))
    return;
  const { screenGuid } = findLiving()?.layerIdObj ?? {};
  if (!screenGuid || !(await areOffAir([screenGuid]))) return;
  const layer = findLiving();
  if (!layer || !takesSources(layer)) return;

  const source = { general: { ...asked, sourceName: signal.general?.name ?? '' }, primary: asked };
  drawSource(layerId, source);
  const reply = await request('PUT layers/source', { device, body });
  if (isSuccess(reply)) return;
  if (findLiving()?.source === source) drawSource(layerId, layer.source);
  toast.error(describeRefusal(reply));
  doubtLayers();
}
