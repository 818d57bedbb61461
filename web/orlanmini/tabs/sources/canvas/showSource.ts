import { createQueue } from '../../../../common/createQueue';
import { hasPart } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { repeatChange } from '../../../../veskos/api/changes/repeatChange';
import { isVideoLayer } from '../../../../veskos/device/layerRules/layerLookup';
import { changeNamed } from '../../../../veskos/device/reports/listChanges';
import type { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { LayerRecord, LayerSource } from '../../../../veskos/foundation/types/layer';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import type { SignalRecord } from '../../../sources/model/records';
import { toLayerSource } from '../sourceDrag';
import { findNamedLayer, nameLayer } from '../switcher/layerSetting';
import { fitsDevice } from '../switcher/layerSettings';
import { findLayerObstacle } from '../switcher/obstacles';
import { changeSection, doubtLayers, useSwitcherStore } from '../switcher/switcherStore';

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
  const { device, layers } = useSwitcherStore.getState();
  const layer = layers.find((one) => one.layerId === layerId);
  if (!device || !layer) return Promise.resolve();
  const name = nameLayer(device.sn, layer);
  // Until this change has its turn, the id may have gone to another layer.
  return inTurn(() => change(device, () => findNamedLayer(name), signal));
}

async function change(
  device: DeviceRecord,
  findLiving: () => LayerRecord | undefined,
  signal: Partial<SignalRecord>,
): Promise<void> {
  const { layerId } = findLiving() ?? {};
  if (layerId === undefined) return;
  const { sourceId, sourceType } = toLayerSource(signal);
  const asked = { sourceId, sourceType: Number(sourceType) as LayerSourceType };
  const body = [{ layerId, source: { general: asked } }];
  if (!(await fitsDevice('PUT system/auxiliary/assess/layers-source', device, body))) return;
  const layer = findLiving();
  if (!layer || !takesSources(layer)) return;

  const source = { general: { ...asked, sourceName: signal.general?.name ?? '' }, primary: asked };
  drawSource(layerId, source);
  // The report of the change may come before its answer, and says more of the source.
  const isShown = () => hasPart(findLiving()?.source.primary, asked);
  const failure = await repeatChange(() => request('PUT layers/source', { device, body }), { isStillMeant: isShown });
  if (!failure) return;
  if (isShown()) drawSource(layerId, layer.source);
  toast.error(describeRefusal(failure));
  doubtLayers();
}
