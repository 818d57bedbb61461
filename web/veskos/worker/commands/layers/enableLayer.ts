import { isSuccess } from '../../../api/client/serviceReply';
import { isBackgroundLayer } from '../../../device/layerRules/layerLookup';
import { isEmptyScreen } from '../../../device/screenRules/screenLookup';
import { findStandInPicture } from '../../../device/sources/findStandInPicture';
import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { OnOff } from '../../../foundation/enums/screen';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeskLayer } from '../../modelTypes';
import { type KeyCommand, ResultAction } from '../../protocol';
import { findNamedLayer } from './deleteLayers';
import type { LayerCommand } from './LayerCommand';
import { layerReplaceSourceHandle } from './switchSource';

export async function layerEnable(desk: LayerCommand, key: KeyCommand): Promise<void> {
  const start = Date.now();
  desk.appLogger('info', `图层开关指令执行${JSON.stringify(key)}`);
  const layer = findNamedLayer(desk, key);
  if (!layer) return;
  desk.appLogger('info', `当前图层数据${JSON.stringify(layer)}`);
  const { layerId, sn, layerIdObj, general } = layer;
  const enable = layer.enable === OnOff.on ? OnOff.off : OnOff.on;
  const screen = desk.findScreen(layerIdObj.screenGuid);
  if (enable === OnOff.on && isBackgroundLayer(layer) && screen && isEmptyScreen(screen)) {
    return desk.appLogger('info', `空屏幕不支持开启 BKG，layerId=${layerId}`);
  }
  const body = [{ layerId, sn, enable }];
  const resp = await desk.request('PUT layers/switch', { sn, body, subject: general.name });
  if (isSuccess(resp)) {
    const extra = [{ id: layerId, sn, enable }];
    desk.post(Code.layerEnable, { resp, extra, action: ResultAction.finish, start, end: Date.now() });
  }
  await handleLayerEnableReplaceSource(desk, layer);
}

/**
 * Gives the newest picture of its device to a background that was switched on without one, or whose picture has gone.
 * The page's own button does the same.
 */
async function handleLayerEnableReplaceSource(desk: LayerCommand, layer: DeskLayer): Promise<void> {
  const { sn, layerId, enable } = layer;
  if (enable === OnOff.on || !isBackgroundLayer(layer)) return;
  const { deviceManager } = desk.model;
  const general = findStandInPicture(layer, {
    pictures: deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.pictureList),
    liveBkgs: deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.liveBkgSourceList),
  });
  if (general) await layerReplaceSourceHandle(desk, { data: { sn, layerId, source: { general } }, deviceSN: sn });
}
