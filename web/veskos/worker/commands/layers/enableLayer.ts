import { isSuccess } from '../../../api/client/serviceReply';
import { isBackgroundLayer } from '../../../device/layerRules/layerLookup';
import { isEmptyScreen } from '../../../device/screenRules/screenLookup';
import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType, PictureType } from '../../../foundation/enums/source';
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

/** Gives the newest picture of its device to a background that was switched on without a source. */
async function handleLayerEnableReplaceSource(desk: LayerCommand, layer: DeskLayer): Promise<void> {
  const { sn, layerId, enable, source } = layer;
  const isEmpty = source.general.sourceType === LayerSourceType.empty;
  if (enable === OnOff.on || !isBackgroundLayer(layer) || !isEmpty) return;
  const pictures = desk.model.deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.pictureList) ?? [];
  const ids = pictures
    .filter(({ pictureObj }) => pictureObj.type === PictureType.BKG)
    .map(({ pictureId }) => pictureId);
  if (ids.length === 0) return;
  const general = { sourceId: Math.max(...ids), sourceType: LayerSourceType.BKG };
  await layerReplaceSourceHandle(desk, { data: { sn, layerId, source: { general } }, deviceSN: sn });
}
