import { isSuccess } from '../../../api/client/serviceReply';
import { findLayer, findScreenLogoLayer, isBackgroundLayer } from '../../../device/layerRules/layerLookup';
import { isProgrammeEdited } from '../../../device/layerRules/programmeGuard';
import { isEmptyScreen } from '../../../device/screenRules/screenLookup';
import {
  buildLayerSourceSwitch,
  findLayerForSource,
  isPictureSourceOnKeyFrameLayer,
  isSameLayerSource,
  isSameSource,
  type LayerSourceSwitch,
  sourceTypeOf,
} from '../../../device/sources/layerSource';
import { toLogoSourceItem } from '../../../device/sources/sourceItems';
import { layerSourceMatches } from '../../../device/sources/sourceKeying';
import { isLogoSource, usesPicturePrefix } from '../../../device/sources/sourceKinds';
import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeskLayer } from '../../modelTypes';
import type { DeviceStatus, KeyCommand } from '../../protocol';
import { findKeyInput, findParentInput, type NamedSource } from '../keySources';
import { requestDeletion } from './deleteLayers';
import type { LayerCommand } from './LayerCommand';
import { selectLayer } from './selectLayer';

/**
 * Adds the input from which a crop is cut to the key of the crop, because a desk may leave it out. This has to happen
 * when the key is pressed: at the key's turn, the keys may show other sources.
 */
export function withParentInput({ model }: LayerCommand, key: KeyCommand): KeyCommand {
  const source = key.command === Code.inputSwitch ? readSource(key) : undefined;
  const parentId = source && findParentInput(model, source);
  return parentId === undefined ? key : { ...key, payload: { ...key.payload, parentId } };
}

/**
 * Finds the tab to which a source key belongs. A small console has keys of all tabs at once, whichever the page shows,
 * so there the source tells it.
 */
export function findSourceTab(desk: LayerCommand, { payload }: KeyCommand, status?: DeviceStatus): LayerSourceTabLabel {
  if (!status?.isOrlanMini) return desk.model.getSignalType();
  const isBackground = Number(payload?.type) === LayerSourceType.bkgPicture;
  return isBackground ? LayerSourceTabLabel.Bkg : LayerSourceTabLabel.InputSource;
}

function readSource({ payload }: KeyCommand): NamedSource | undefined {
  const { id, deviceSN, type, parentId } = payload ?? {};
  if (!id || !deviceSN) return undefined;
  return { id: Number(id), type: Number(type), deviceSN, parentId: (parentId as number | null) ?? undefined };
}

/** Puts the source of a key on the selected layer. Of several, the topmost one on the source's device gets it. */
export async function inputSwitch(desk: LayerCommand, key: KeyCommand): Promise<void> {
  const { selectedLayerData, layerList } = desk.model.getEditorModel();
  const { id, deviceSN } = key.payload ?? {};
  const target = findLayerForSource(selectedLayerData, deviceSN ?? '', layerList);
  if (!target || !maySwitch(desk, target)) return;
  const source = readSource(key);
  if (!source) return desk.appLogger('info', `跨设备换源指令错误，缺少id或者deviceSN${id},${deviceSN}`);
  const isLogoTab = desk.sourceTab === LayerSourceTabLabel.LogoPicture;
  if (isLogoTab || isLogoSource(source)) await logoInputSwitch(desk, source, target);
  else if (target.sn !== source.deviceSN) await crossDeviceInputSwitch(desk, source, target);
  else {
    const data = buildLayerSourceSwitch([target], { payload: source });
    const hasSource = data && (await layerReplaceSourceHandle(desk, { data, deviceSN: source.deviceSN }));
    if (hasSource && isBackgroundLayer(target)) await takeUpBackground(desk, target);
  }
}

/**
 * Shows the background that has got a picture, as a drop on the page does. It is selected too, in case it stands in for
 * the selected one of another device.
 */
async function takeUpBackground(desk: LayerCommand, { layerId, sn, enable, general }: DeskLayer): Promise<void> {
  if (enable === OnOff.off) {
    const body = [{ layerId, sn, enable: OnOff.on }];
    if (!isSuccess(await desk.request('PUT layers/switch', { sn, body, subject: general.name }))) return;
  }
  const { selectedLayerData } = desk.model.getEditorModel();
  if (!findLayer(selectedLayerData, { layerId, sn })) selectLayer(desk, { id: layerId, sn });
}

function maySwitch(desk: LayerCommand, target: DeskLayer): boolean {
  const screen = desk.findScreen(target.layerIdObj.screenGuid);
  const isProtected = target.layerIdObj.sceneType === RegionFlag.PGM && !(screen && isProgrammeEdited(screen));
  const isEmpty = screen !== undefined && isEmptyScreen(screen);
  const isBackgroundTab = desk.sourceTab === LayerSourceTabLabel.Bkg;
  return !isProtected && !isEmpty && isBackgroundTab === isBackgroundLayer(target) && target.isLock !== OnOff.on;
}

/**
 * Replaces the logo of a region, which has only one. If the same logo is there already, it is kept, so that it does not
 * vanish for a moment.
 */
async function logoInputSwitch(desk: LayerCommand, source: NamedSource, target: DeskLayer): Promise<void> {
  const { screenGuid, sceneType } = target.layerIdObj;
  const old = findScreenLogoLayer(desk.model.getEditorModel().layerList, screenGuid, sceneType);
  const { deviceSN: sn, id: sourceId } = source;
  if (old?.sn === sn && isSameSource({ sourceId, sourceType: LayerSourceType.Logo }, old.source.general)) {
    desk.appLogger('info', '新旧源相同，不做换源处理');
    return selectLayer(desk, { id: old.layerId, sn });
  }
  const { name } = toLogoSourceItem(source, findKeyInput(desk.model, source));
  await makeAgain(desk, old, {
    ...{ name, source, sourceType: LayerSourceType.Logo, type: LayerTypeBit.logo },
    like: old ?? target,
    isPicture: true,
  });
}

/** Makes the layer again on the device of the source, because a device shows only its own sources. */
async function crossDeviceInputSwitch(desk: LayerCommand, source: NamedSource, target: DeskLayer): Promise<void> {
  const { type } = target.layerIdObj;
  const sourceType = sourceTypeOf(source);
  await makeAgain(desk, target, {
    ...{ name: target.general.name, source, sourceType, type, like: target },
    isPicture: usesPicturePrefix(sourceType, type),
  });
}

interface Successor {
  name: string;
  source: NamedSource;
  sourceType: LayerSourceType;
  type: LayerTypeBit;
  /** The layer that is replaced, or whose region gets the new one. */
  like: DeskLayer;
  isPicture: boolean;
}

/** Replaces a layer by a new one in the same place and on the same keys. If that fails, the page restores it. */
async function makeAgain(desk: LayerCommand, old: DeskLayer | undefined, successor: Successor): Promise<void> {
  const { name, source, sourceType, type, like, isPicture } = successor;
  const { screenGuid, sceneType, attachScreenType } = like.layerIdObj;
  const sn = source.deviceSN;
  const share = desk.findScreen(screenGuid)?.deviceList.find((device) => device.sn === sn);
  if (!share) return;
  const general = { sourceId: source.id, sourceType };
  const body = {
    layerIdObj: { type, sceneType, attachScreenId: share.screenInfo.screenId, attachScreenType },
    namePrefix: `${desk.formatMessage()({ id: isPicture ? 'picture-prefix' : 'create-layer-name-prefix' })} `,
    general: { name },
    source: { general, primary: general },
    window: like.window,
    sn,
    keyPosition: like.keyPosition,
  };
  // On another device the old layer frees no resources for the new one, so it stays until the check has passed.
  const isElsewhere = old && old.sn !== sn;
  if (isElsewhere && !(await desk.isAffordable('layerCreate', { layerAddParam: body }, { ...like, sn }))) return;

  const manager = desk.model.getDataChangeMgt();
  const keys = (old && manager?.getLayerKeys({ sn: old.sn, id: old.layerId })) ?? [];
  const place = { attachScreenUid: screenGuid, region: sceneType, deviceSn: sn };
  const putOnKey = manager?.awaitLayerOnKey(place, keys);
  const isRoomMade = !old || (await requestDeletion(desk, [old]));
  desk.appLogger('info', `[perf][layer-source-replace]: replace start ${JSON.stringify([sourceType])}`);
  const reply = isRoomMade ? await desk.request('PUT layers/create', { sn, body, subject: name }) : undefined;
  const created = reply && isSuccess(reply) ? reply.data?.[0] : undefined;
  await putOnKey?.(created);
  if (created) return selectLayer(desk, { id: created.layerId, sn });
  if (!reply) return;
  desk.appLogger('error', `Logo换源创建图层失败：${JSON.stringify(reply)}`);
  if (old) desk.noteLost(old, keys);
}

/** Gives a layer another source of its own device. Answers whether it has that now. */
export async function layerReplaceSourceHandle(
  desk: LayerCommand,
  { data, deviceSN: sn }: { data: LayerSourceSwitch; deviceSN: string },
): Promise<boolean> {
  const { layerList } = desk.model.getEditorModel();
  const layer = findLayer(layerList, data);
  if (!layer) return false;
  if (isSameLayerSource(data, layerList, desk.getIsStillLayerSupportedInWorker(sn))) {
    desk.appLogger('info', '新旧源相同，不做换源处理');
    return isSameSource(data.source.general, layer.source.general);
  }
  const { general } = data.source;
  const { deviceManager } = desk.model;
  const canBeKeyed = general.sourceType === LayerSourceType.input || general.sourceType === LayerSourceType.crop;
  const interfaces = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.interfaceList) ?? [];
  const backups = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sourceBackup);
  const againstCutFill = desk.formatMessage()({ id: 'backup-cut-fill-for-source-tip' });
  if (layer.cutFill.enable === OnOff.on && canBeKeyed && layerSourceMatches({ general }, interfaces, backups)) {
    desk.refuse(againstCutFill);
    return false;
  }
  if (!(await desk.isAffordable('layerSource', { data }, layer))) return false;

  desk.appLogger('info', `[perf][layer-source-replace]: replace start ${JSON.stringify([general.sourceType])}`);
  const reply = await desk.request('PUT layers/source', {
    ...{ sn, body: [data], subject: layer.general.name },
    ownCodes: [ReplyCode.sourceAgainstCutFill],
  });
  if (reply.code === ReplyCode.sourceAgainstCutFill) desk.tell(againstCutFill);
  else if (isSuccess(reply) && isPictureSourceOnKeyFrameLayer(data, layer)) {
    desk.tell(desk.formatMessage()({ id: 'layer-key-frame-static-replace-tip' }));
  }
  desk.appLogger('info', `图层换源参数：${JSON.stringify(data)}`);
  desk.appLogger('info', `图层换源结果：${JSON.stringify(reply)}`);
  return isSuccess(reply);
}
