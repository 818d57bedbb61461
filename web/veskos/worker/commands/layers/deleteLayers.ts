import { isSuccess } from '../../../api/client/serviceReply';
import { withCutCompanions } from '../../../device/layerRules/cutCompanions';
import { readLedMode } from '../../../device/layerRules/fixedLayers';
import { findLayer, getLayerClearList, isBackgroundLayer, type LayerKey } from '../../../device/layerRules/layerLookup';
import { groupByDevice } from '../../../device/layerRules/layersByDevice';
import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { OnOff } from '../../../foundation/enums/screen';
import type { DeskLayer } from '../../modelTypes';
import { type KeyCommand, ResultAction } from '../../protocol';
import type { LayerCommand } from './LayerCommand';

/** Finds the layer that a key names. Ids repeat across devices. */
export function findNamedLayer(desk: LayerCommand, { payload }: KeyCommand): DeskLayer | undefined {
  const { id, deviceSN: sn } = payload ?? {};
  if (id && sn) return findLayer(desk.model.getEditorModel().layerList, { layerId: Number(id), sn });
  return void desk.appLogger('error', `指令错误，缺少id或者deviceSN${id},${sn}`);
}

/** Deletes layers of one device, with their cut layers. `action` is for the log. Answers whether they are gone. */
export async function requestDeletion(
  desk: LayerCommand,
  layers: readonly DeskLayer[],
  action: 'delete' | 'clear' = 'delete',
): Promise<boolean> {
  const [first] = layers;
  if (!first) return true;
  const start = Date.now();
  const { sn } = first;
  const body = withCutCompanions(
    layers.map(({ layerId }) => ({ id: layerId, sn })),
    desk.model.getEditorModel().layerList,
  );
  desk.appLogger('info', `[perf][layer-${action}]: ${action} start ${JSON.stringify(body)}`);
  const reply = await desk.request('DELETE layers', { sn, body, subject: first.general.name });
  desk.appLogger('info', `${action === 'clear' ? sn : ''}删除图层响应结果：${JSON.stringify(reply)}`);
  if (!isSuccess(reply)) return false;
  const extra = body.map(({ layerId: id }) => ({ id, sn, enable: OnOff.off }));
  desk.post(Code.layerDelete, { resp: reply, extra, action: ResultAction.finish, start, end: Date.now() });
  return true;
}

export async function layerDelete(desk: LayerCommand, key: KeyCommand): Promise<void> {
  const start = Date.now();
  desk.appLogger('info', `删除图层指令执行${JSON.stringify(key)}`);
  const layer = findNamedLayer(desk, key);
  if (!layer) return;
  desk.appLogger('info', `当前图层数据${JSON.stringify(layer)}`);
  if (isBackgroundLayer(layer)) {
    await disableBkgLayersBySwitch(desk, [layer], start);
    return;
  }
  const extra = [{ id: layer.layerId, sn: layer.sn, enable: OnOff.off }];
  desk.post(Code.layerDelete, { extra, action: ResultAction.start });
  await requestDeletion(desk, [layer]);
}

/**
 * Clears the activated region. Its background is switched off, because a region always keeps it. A small console shows
 * only the layers of its switcher, and clears no others.
 */
export async function layerDeleteMulti(desk: LayerCommand, switcherSn: string | undefined): Promise<void> {
  const start = Date.now();
  desk.appLogger('info', '批量删除图层指令执行');
  const { layerList, activatedScreen } = desk.model.getEditorModel();
  const screen = desk.findScreen(activatedScreen?.guid);
  const screenMode = screen && readLedMode(screen);
  const report = (text: string) => desk.appLogger('info', text);
  const keys = getLayerClearList(layerList, activatedScreen ?? {}, screenMode, report) ?? [];
  const own = switcherSn === undefined ? keys : keys.filter(({ sn }) => sn === switcherSn);
  const layers = own.flatMap((key) => findLayer(layerList, key) ?? []);
  if (layers.length === 0) return;

  const backgrounds = layers.filter((layer) => isBackgroundLayer(layer) && layer.enable === OnOff.on);
  const areSwitchedOff = await disableBkgLayersBySwitch(desk, backgrounds, start);
  // Cut layers are left out, because they are deleted with their fill layers.
  const others = layers.filter((layer) => !isBackgroundLayer(layer) && !layer.fillId);
  const areDeleted = await Promise.all(groupByDevice(others).map(([, some]) => requestDeletion(desk, some, 'clear')));
  const done = others.length > 0 ? areDeleted.every(Boolean) && others : areSwitchedOff && backgrounds;
  if (!done || done.length === 0) return;
  const extra = done.map(({ layerId, sn }) => ({ layerId, sn }));
  desk.post(Code.layerDeleteMulti, { extra, start, end: Date.now() });
}

/** Switches backgrounds off. Answers whether every device has done so. */
export async function disableBkgLayersBySwitch(
  desk: LayerCommand,
  layers: readonly LayerKey[],
  start: number,
): Promise<boolean> {
  const outcomes = await Promise.all(
    groupByDevice(layers).map(async ([sn, own]) => {
      const body = own.map(({ layerId }) => ({ layerId, sn, enable: OnOff.off }));
      const resp = await desk.request('PUT vexhub/layers/switch', { sn, body });
      if (!isSuccess(resp)) return false;
      for (const { layerId: id } of own) {
        const extra = [{ id, sn, enable: OnOff.off }];
        desk.post(Code.layerEnable, { resp, extra, action: ResultAction.finish, start, end: Date.now() });
      }
      return true;
    }),
  );
  return outcomes.every(Boolean);
}
