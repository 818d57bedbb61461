import { BindingWay } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { OnOff } from '../../foundation/enums/screen';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import type { DataChangeManager } from '../DataChangeManager';
import type { AwaitedLayer } from '../dataChangeCommands';
import { takesKeyOf } from './assignKeys';
import { dropHabitBindings, isSameObject } from './changeHabit';
import { readKeyLayout } from './KeyLayout';
import { getLayerOriginId } from './layerOriginId';
import { dropTemporaryBindings } from './temporaryBindings';

export type NewLayer = Pick<LayerRecord, 'layerId'> & { general: { name: string } };

/** The keys on which a layer lies now. */
function getLayerKeys(manager: DataChangeManager, { sn, id }: DeviceKey): number[] {
  const { panelAllLayers } = manager.model.getPanelModel();
  const record = panelAllLayers.find((layer) => layer.deviceSn === sn && layer.id === id);
  return (record && readKeyLayout(manager).getLayerKeys(record)) ?? [];
}

/**
 * Keeps the keys of a region as they are while the page makes a layer there for some of them. Otherwise the new layer
 * would get the first free key as soon as it is reported.
 */
export function awaitLayerTag(
  manager: DataChangeManager,
  { number, place, positions = [], successorOf }: AwaitedLayer,
): void {
  const keys = successorOf ? getLayerKeys(manager, successorOf) : positions;
  const awaited = { number, originId: getLayerOriginId(place), positions: keys };
  manager.state.awaitedLayers = [...manager.state.awaitedLayers, awaited];
}

/** Puts a layer on the keys for which it was made, or lets go of them if there is none. */
export async function layerMadeTag(
  manager: DataChangeManager,
  { number, layer }: { number: number; layer: NewLayer | undefined },
): Promise<void> {
  const { state } = manager;
  const awaited = state.awaitedLayers.find((one) => one.number === number);
  if (!awaited) return;
  state.awaitedLayers = state.awaitedLayers.filter((one) => one !== awaited);
  const { originId, positions } = awaited;
  if (layer && positions.length > 0) await bindNewLayer(manager, layer, originId, [...positions]);
  else manager.startDataChange();
}

async function bindNewLayer(
  manager: DataChangeManager,
  { layerId, general }: NewLayer,
  originId: string,
  positions: number[],
): Promise<void> {
  const { model, appLogger, projectId, bindingRequests } = manager;
  const [id, areaType] = [String(layerId), CommandCategory.layer];
  manager.setTemporaryBindingData([{ businessId: id, businessType: areaType, positions, originId }]);
  const name = `${general.name} ${positions.join()}`;
  appLogger('info', `[BindingData-old]:创建图层绑定数据 ${name}`);
  const habit = model.getActiveHabitConfig();
  if (!habit?.configId || !habit.id) {
    return appLogger('info', `[BindingData-old]:使用习惯未就绪，跳过 singleBinding ${name}`);
  }
  if (!projectId) return;

  // All requests are handed in before the first answer, and so are about this habit. They still leave one by one.
  const answers = [manager.emptyBizBind(areaType, [{ id, originId }])];
  for (const keyPosition of positions) {
    const key = { areaType, keyPosition, bindingWay: BindingWay.keyBinding };
    answers.push(bindingRequests.bindChosen({ ...key, businessObjects: [{ originId, id, expandField: originId }] }));
  }
  await Promise.all(answers);
  // The operator may have turned to another habit or project, whose keys are not touched.
  const current = model.getActiveHabitConfig();
  if (current?.id !== habit.id || current.configId !== habit.configId || manager.projectId !== projectId) {
    dropTemporaryBindings(manager.state, areaType, [{ id, originId }]);
    return manager.startDataChange();
  }

  const choice = { businessId: id, businessType: areaType, businessDetailType: 0, positions, originId };
  const binding = { ...choice, habitId: habit.id, projectId, hide: OnOff.off };
  // The bindings of other layers on these keys. A layer that is switched off may have been there.
  const displaced = (current.keyPositions ?? []).filter(
    (old) =>
      !isSameObject(old, binding) &&
      positions.some((keyPosition) => takesKeyOf({ areaType, keyPosition, originId }, old)),
  );
  dropHabitBindings(manager, (old) => isSameObject(old, binding) || displaced.includes(old), [binding]);
  // The device gives the id of a deleted layer to a new one, which must not inherit the key.
  void bindingRequests.clear(
    areaType,
    displaced.map((old) => ({ id: String(old.businessId), originId: old.originId })),
  );
}
