import { floorRect, isPointInRect } from '../../../../common/geometry/rectangles';
import type { Point } from '../../../../common/geometry/shapes';
import { isSuccess } from '../../../api/client/serviceReply';
import { getScreenLayers } from '../../../device/layerRules/layerLookup';
import { findKeyLayerPoint } from '../../../device/placement/keyLayerPoint';
import { FIRST_LAYER_CREATE_OFFSET, type LayerCreateOffset } from '../../../device/placement/layerCreateOffset';
import { buildLayerAddParam, type LayerAddParam } from '../../../device/placement/newLayerEntry';
import { getFreeResourceSlots } from '../../../device/resources/resourceSlots';
import { findScreenByGuid } from '../../../device/screenRules/screenLookup';
import { type SourceItem, toInputSourceItem } from '../../../device/sources/sourceItems';
import { CONSOLE_CREATE_SEQ } from '../../../foundation/config/requestConstants';
import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { ScreenType } from '../../../foundation/enums/screen';
import { LayerResourceState } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { ActivatedScreen, ScreenRecord } from '../../../foundation/types/screenRecord';
import { type DeviceStatus, type KeyCommand, ResultAction } from '../../protocol';
import { runLogged } from '../../workerLog';
import type { LayerCommand, NoticePlace } from './LayerCommand';

interface NewLayerPlace {
  screen: ScreenRecord;
  source: SourceItem;
  point: Point;
  /** To be remembered once the layer is there. After a refusal the next layer takes the same place. */
  next: LayerCreateOffset;
}

/**
 * Makes a layer on the activated region, with the first input of the device whose sources the desk shows. A small
 * console makes it on its switcher. There it orders the layers by itself, so the new one must not take a key of the
 * large desk.
 */
export async function layerCreate(desk: LayerCommand, key: KeyCommand, status?: DeviceStatus): Promise<void> {
  const { activatedScreen } = desk.model.getEditorModel();
  const wantedSn = status?.switcherSn ?? desk.model.getCurrentPanelDevice()?.sn;
  const place = activatedScreen && layerCreateScreenPrepare(desk, activatedScreen, wantedSn);
  const index = status?.isOrlanMini ? undefined : key.index;
  if (place) await handleLayerAdd(desk, place, activatedScreen, { ...key, index });
}

async function handleLayerAdd(
  desk: LayerCommand,
  place: NewLayerPlace,
  active: ActivatedScreen,
  key: KeyCommand,
): Promise<void> {
  const { screen, source } = place;
  const body = buildEntry(desk, place, active, key);
  const target = toNoticePlace(source.sn, active);
  if (!body || !(await desk.isAffordable('layerCreate', { layerAddParam: body }, target))) return;
  if (screen.type === ScreenType.AUX && !isPointInRect(body.window, screen.mosaic.window)) {
    const extra = { type: 'message', data: 'aux-layer-not-in-screen' };
    desk.noteFailure();
    desk.post(Code.layerCreate, { extra, action: ResultAction.finish });
    return;
  }
  if (await createLayerReq(desk, body, target, key)) desk.createLayerOffsectByKey = { ...place.next, sn: body.sn };
}

const toNoticePlace = (sn: string, { guid, sceneType }: ActivatedScreen): NoticePlace => ({
  sn,
  layerIdObj: { screenGuid: guid, sceneType },
});

/** Finds the place and the source of the new layer. */
function layerCreateScreenPrepare(
  desk: LayerCommand,
  active: ActivatedScreen,
  wantedSn: string | undefined,
): NewLayerPlace | undefined {
  const { model, appLogger } = desk;
  const { guid, sceneType } = active;
  const { screenResourceModel, layerList } = model.getEditorModel();
  const screen = desk.findScreen(guid);
  // The source keys follow the screen a little later, and then show its first device, so that one is used.
  const shares = screen?.deviceList ?? [];
  const { sn } = shares.find((share) => share.sn === wantedSn) ?? shares[0] ?? {};
  if (!screen || !sn) return undefined;
  const isOnScreen = [...screen.mosaic.outputs, ...(screen.canvasInfoList ?? [])].some((part) => part.sn === sn);
  const source = isOnScreen ? layerCreateSignalPrepare(desk, sn, guid) : undefined;
  if (!source) return undefined;

  const resources = findScreenByGuid(guid, screenResourceModel)?.deviceList;
  const { point, next, fullOutputIds } = findKeyLayerPoint({
    source,
    interfaces: model.deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.interfaceList) ?? [],
    screen,
    sceneType,
    freeSlots: getFreeResourceSlots(resources ?? [], sceneType),
    enabledLayers: getScreenLayers(guid, layerList, [sceneType]).filter(({ enable }) => enable),
    // Outputs of two devices may have the same id.
    last: desk.createLayerOffsectByKey.sn === sn ? desk.createLayerOffsectByKey : FIRST_LAYER_CREATE_OFFSET,
  });
  if (resources) {
    const details = JSON.stringify({ allDevicesResourceData: resources, sceneType });
    appLogger('info', `[layer-create][key-precheck] ${details}`);
  }
  // A device that has not told of its resources yet has not said that its cards are full either.
  const areKnown = resources?.some((share) => share.sn === sn);
  if (areKnown && fullOutputIds) {
    desk.layerOverResource(LayerResourceState.isResourceOver, fullOutputIds, toNoticePlace(sn, active));
    return undefined;
  }
  return { screen, source, point, next };
}

function layerCreateSignalPrepare({ model, appLogger }: LayerCommand, sn: string, guid: string) {
  const entry = model.getSourcesModel().inputInterfaceList.find((device) => device.sn === sn);
  const item = toInputSourceItem(entry?.signalGroups[0]?.list);
  if (item) return { ...item, sn };
  return void appLogger('info', `创建图层时，未找到屏幕Id或者源--${guid}, ${JSON.stringify(entry)}`);
}

function buildEntry(
  desk: LayerCommand,
  { screen, source, point }: NewLayerPlace,
  { sceneType }: ActivatedScreen,
  { index }: KeyCommand,
) {
  const { x, y } = screen.mosaic.window;
  const { rectBounding: cell } = desk.model.getEditorModel();
  const entry = buildLayerAddParam({
    source,
    description: desk.model.deviceManager.getDeviceStoreByKey(source.sn, DeviceStoreKey.xml),
    screen,
    sceneType,
    point,
    cell: cell?.width && cell.height ? floorRect({ ...cell, x: cell.x + x, y: cell.y + y }) : undefined,
    namePrefix: `${desk.formatMessage()({ id: 'create-layer-name-prefix' })} `,
  });
  return entry && { ...entry, locked: desk.aspectLock, keyPosition: index === undefined ? null : [index] };
}

async function createLayerReq(
  desk: LayerCommand,
  body: LayerAddParam,
  { sn, layerIdObj }: NoticePlace,
  key: KeyCommand,
): Promise<boolean> {
  const details = { layerType: body.layerIdObj.type, sourceType: body.source.general.sourceType };
  desk.appLogger('info', `[perf][layer-create]: create start ${JSON.stringify(details)}`);
  const place = { attachScreenUid: layerIdObj.screenGuid, region: layerIdObj.sceneType, deviceSn: sn };
  const putOnKey = desk.model.getDataChangeMgt()?.awaitLayerOnKey(place, body.keyPosition ?? []);
  const reply = await desk.request('PUT layers/create', { sn, body, seq: CONSOLE_CREATE_SEQ });
  if (isSuccess(reply)) {
    const extra = { res: { ...reply, sn }, commandInfo: key };
    desk.post(Code.layerCreate, { extra, action: ResultAction.finish });
  }
  // The layer exists now, so a take that follows need not wait until the layer is on its key.
  runLogged(desk.appLogger, key.command, () => putOnKey?.(isSuccess(reply) ? reply.data?.[0] : undefined));
  return isSuccess(reply);
}
