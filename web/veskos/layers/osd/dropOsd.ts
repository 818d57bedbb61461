// Drops texts and pictures over a programme. A device has one OSD layer, which lies over the programme of one of its
// screens. What is dropped on that or another of its screens takes the place of what the layer showed before.

import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { repeatChange } from '../../api/changes/repeatChange';
import { type ChangeReply, cancelledReply, type Failure } from '../../api/client/serviceReply';
import type { OsdChange } from '../../api/contract/layers/attributes';
import { putLayersOsdComponent, putLayersSource } from '../../api/endpoints/layers';
import { lasting } from '../../api/stores/terms';
import { retryUntilDone } from '../../device/core/Retry';
import { rereadSection } from '../../device/reread/rereadSection';
import { isSameSource } from '../../device/sources/layerSource';
import type { SourceItem } from '../../device/sources/sourceItems';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { AttachScreenType } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceOsdTemplateList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { LayerOsd } from '../../foundation/types/osd';
import type { ActivatedScreen, ScreenRecord } from '../../foundation/types/screenRecord';
import { activateScreen } from '../actions/activateScreen';
import {
  findRequestBar,
  isAccepted,
  readLayersBack,
  readSettledLayers,
  repeatLayerChange,
} from '../actions/editRequests';
import { enqueueLayerEdit } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { findReferredLayer, type LayerRef, refTo } from '../actions/layerRefs';
import { removeLayers } from '../actions/removeLayers';
import { selectWhenMade } from '../actions/selectWhenMade';
import { type NewLayerEntry, sendCreation } from '../actions/sendCreation';
import { changeLayerModel } from '../changeLayers';
import { tellDropRefusal } from '../drop/dropSource';
import { findSourceObstacle } from '../drop/planDrop';
import type { EditorLayer } from '../editorTypes';
import { allOrNone } from '../history/inTurn';
import { type EditResult, type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findDeletionBar, findSceneBar } from '../lookups/editBars';
import { findDeletionObstacle, findSceneObstacle } from '../lookups/editLock';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { withSource } from '../withSource';
import { placeTemplate } from './osdTemplate';

export interface OsdPlace extends ActivatedScreen {
  point: Point;
}

const OSD_SOURCES: readonly LayerSourceType[] = [LayerSourceType.pictureOSD, LayerSourceType.textOSD];

export const isOsdSource = ({ sourceType }: Pick<SourceItem, 'sourceType'>) => OSD_SOURCES.includes(sourceType);

export const getDeviceOsdLayer = (sn: string): EditorLayer | undefined =>
  useEditorStore
    .getState()
    .layerList.find(
      (layer) =>
        layer.sn === sn && layer.layerIdObj.type === LayerTypeBit.osd && layer.layerIdObj.sceneType === RegionFlag.PGM,
    );

/** Says what a drop would do. `window` is the place of the picture or of all texts. */
export function planOsdDrop(
  source: SourceItem,
  { guid, sceneType, point }: OsdPlace,
): { window?: Rectangle; refusal?: string } {
  const screen = findEditorScreen(guid);
  const deviceName = readDeviceBaseInfo(source.sn)?.deviceName ?? source.sn;
  if (!screen) return { refusal: formatMessage({ id: 'editor-please-select-the-screen-first' }) };
  if (!screen.snList.includes(source.sn)) {
    return { refusal: formatMessage({ id: 'osd-drop-foreign' }, { deviceName }) };
  }
  const window = placeOsd(source, screen, point);
  const obstacle: MessageId | undefined =
    sceneType === RegionFlag.PGM
      ? (findSceneObstacle({ guid, sceneType }) ??
        findSourceObstacle(source, screen) ??
        (drivesScreen(source.sn, screen) ? undefined : 'layer-edit-no-outputs'))
      : 'osd-drop-programme';
  return { window, refusal: obstacle ? formatMessage({ id: obstacle }) : refuseToMove(source.sn, guid) };
}

/**
 * Says why the OSD layer of a device cannot be taken for a new text or picture. It names the screen where that layer
 * lies now, since the operator may have to turn on PGM Edit there too.
 */
function refuseToMove(sn: string, guid: string): string | undefined {
  const old = getDeviceOsdLayer(sn);
  const obstacle = old && findDeletionObstacle(old);
  if (!obstacle) return undefined;
  const { screenGuid } = old.layerIdObj;
  const name = screenGuid === guid ? undefined : findEditorScreen(screenGuid)?.name;
  return `${name ? `${name}${colon()}` : ''}${formatMessage({ id: obstacle })}`;
}

/** Whether anything of a device can be seen on a screen. An LED screen has cabinets in place of outputs. */
const drivesScreen = (sn: string, { type, mosaic }: ScreenRecord) =>
  type === ScreenType.LED || mosaic.outputs.some((output) => output.sn === sn);

/** Gives the place of a dropped source. A picture lies where it is dropped, and texts bring their own places. */
function placeOsd({ sn, sourceType, width, height }: SourceItem, { guid, mosaic }: ScreenRecord, point: Point) {
  const screen = readDeviceScreenList(sn).find((share) => share.guid === guid)?.mosaic.window ?? mosaic.window;
  if (sourceType === LayerSourceType.textOSD) return screen;
  const fit = (at: number, length: number, from: number, room: number) =>
    Math.round(Math.max(Math.min(at, from + room - length), from));
  return {
    x: fit(point.x, width, screen.x, screen.width),
    y: fit(point.y, height, screen.y, screen.height),
    width,
    height,
  };
}

/** The OSD layers that this console has made. Some drops were pressed before such a layer was there, and replace it. */
const ownLayers = new WeakSet<LayerRef>();

/** Shows a text or a picture over the programme, and selects it there. False when nothing has changed. */
export async function dropOsd(source: SourceItem, place: OsdPlace): Promise<boolean> {
  const { window, refusal } = planOsdDrop(source, place);
  if (refusal || !window) {
    tellDropRefusal(refusal ?? '', place);
    return false;
  }
  const { sn } = source;
  activateScreen(place);
  const selectDropped = selectWhenMade();
  const old = getDeviceOsdLayer(sn);
  const target = { sn, layerIdObj: { screenGuid: place.guid, sceneType: place.sceneType } };
  const seen = old && refTo(old);
  const isDone = await runLayerEdits(old ? [old, target] : [target], [() => show(source, place, window, seen)]);
  const layer = getDeviceOsdLayer(sn);
  if (!isDone || !layer) return false;
  selectDropped([{ sn, id: layer.layerId }]);
  return true;
}

/**
 * Makes the OSD layer of a device anew after it was deleted, without a picture. It lies on the active screen if the device
 * drives that, and else on one whose programme can be edited now.
 */
export function restoreOsdLayer(sn: string): Promise<boolean> {
  const { activatedScreen, screenListModel } = useEditorStore.getState();
  const own = screenListModel.filter((screen) => screen.snList.includes(sn) && drivesScreen(sn, screen));
  const drops = own.map(({ guid, mosaic: { window } }) => ({
    source: { sn, sourceId: 0, sourceType: LayerSourceType.pictureOSD, name: '', ...window },
    place: { guid, sceneType: RegionFlag.PGM, point: window },
  }));
  const active = drops.filter(({ place }) => place.guid === activatedScreen?.guid);
  const drop =
    [...active, ...drops].find(({ source, place }) => !planOsdDrop(source, place).refusal) ?? [...active, ...drops][0];
  if (drop) return dropOsd(drop.source, drop.place);
  isInTheWay('layer-edit-no-outputs');
  return Promise.resolve(false);
}

/** `seen` is the OSD layer that the operator saw. One that another console has made since stays. */
async function show(source: SourceItem, place: OsdPlace, window: Rectangle, seen?: LayerRef): Promise<EditResult> {
  const { sn } = source;
  const old = getDeviceOsdLayer(sn);
  const isForeign = old && refTo(old) !== seen && !ownLayers.has(refTo(old));
  if (isInTheWay(isForeign ? 'layer-edit-overtaken' : undefined)) return NOT_DONE;
  // The drop may have waited for other edits, and the programme may be protected by now.
  const isBarred = isInTheWay(findSceneBar(place) ?? findRequestBar(old ? [old] : [], findDeletionBar));
  if (isBarred) return NOT_DONE;
  if (old?.layerIdObj.screenGuid === place.guid) return replace(old, source, window);

  const entry = toEntry(source, place, window);
  if (!entry) return NOT_DONE;
  const creation: LayerEdit = async () => {
    const created = await sendCreation(sn, [entry]);
    for (const { layerId } of created ?? []) ownLayers.add(refTo({ sn, layerId }));
    return { isDone: created !== undefined };
  };
  // If the new content does not come, the old one is put back on air.
  return old ? allOrNone(removeLayers(sn, [refTo(old)], findDeletionBar), creation)() : creation();
}

function toEntry(source: SourceItem, { guid }: OsdPlace, window: Rectangle): NewLayerEntry | undefined {
  const { sn, sourceId, sourceType } = source;
  const share = readDeviceScreenList(sn).find((screen) => screen.guid === guid);
  if (!share) return undefined;
  const attachScreenType = share.screenIdObj.type === ScreenType.LED ? AttachScreenType.LED : AttachScreenType.LCD;
  const reference = { sourceId, sourceType };
  return {
    sn,
    layerIdObj: { type: LayerTypeBit.osd, sceneType: RegionFlag.PGM, attachScreenId: share.screenId, attachScreenType },
    general: { name: '' },
    source: { general: reference, primary: reference },
    window,
    keyPosition: null,
  };
}

/**
 * Replaces the content of an OSD layer. The old content is gone before the layer is switched on. A device first
 * stretches a new picture over the whole layer, which must not be seen on air, so the layer is off until the picture
 * has its place.
 */
async function replace(layer: EditorLayer, source: SourceItem, place: Rectangle): Promise<EditResult> {
  const { sn, layerId, enable, osd } = layer;
  const ref = refTo(layer);
  const [isSameProject, isSameDevice] = [lasting(), lasting(sn)];
  const isPicture = source.sourceType === LayerSourceType.pictureOSD;
  const window = isPicture ? place : layer.window;
  const send = (changedValue: OsdChange & { enable?: OnOff }) =>
    putLayersOsdComponent([{ layerId, changedValue }], { sn });
  const change = (value: Parameters<typeof send>[0]) => repeatLayerChange([ref], () => send(value), findDeletionBar);
  const show = (shown: Pick<SourceItem, 'sourceId' | 'sourceType'>) => {
    const seq = tagSequence.next(DeviceReportTag.layerSourceTag);
    const request = () => putLayersSource([{ layerId, sn, source: { general: shown } }], { sn, seq });
    return repeatLayerChange([ref], request, findDeletionBar);
  };
  /**
   * Puts the hidden layer on air again. The audience must not miss it because the programme is protected by now, or the
   * project closed. Only what others have deleted stays away. A layer of theirs may have its id, but that is shown.
   */
  async function reveal(position: Rectangle, untilTaken = false): Promise<Failure | undefined> {
    let isTheirs = false;
    const request = async (): Promise<ChangeReply> => {
      if (isSameDevice() && !findReferredLayer(ref)) {
        const failure = await rereadSection(sn, DeviceStoreKey.layerList, true);
        if (failure) return failure;
        isTheirs = getDeviceOsdLayer(sn)?.enable !== OnOff.off;
      }
      return isTheirs ? cancelledReply() : send({ enable: OnOff.on, position });
    };
    return repeatChange(request, { untilTaken, isStillMeant: () => !isTheirs });
  }

  const general = { sourceId: source.sourceId, sourceType: source.sourceType };
  /** Reveals the layer once its device is back and has been read, if it is still as this has left it. */
  async function revealWhenBack(): Promise<boolean> {
    if (!isSameDevice()) return true;
    if (!(await readLayersBack(sn))) return false;
    return enqueueLayerEdit(
      async () => {
        const now = getDeviceOsdLayer(sn);
        const isLeft = now?.layerId === layerId && now.enable === OnOff.off && isEqual(now.window, layer.window);
        const left = [layer.source.general, general].find((one) => isLeft && isSameSource(now.source.general, one));
        return !left || !(await reveal(left === general ? place : layer.window));
      },
      [sn],
      [layer.layerIdObj.screenGuid],
    );
  }

  changeLayerModel([
    {
      sn,
      layerId,
      enable: OnOff.on,
      window,
      osd: drawAhead(layer, source),
      source: withSource(layer, { general }, sn).source,
    },
  ]);
  const isHidden = isPicture && enable === OnOff.on;
  const notHidden = isHidden ? await change({ enable: OnOff.off }) : undefined;
  const notChanged = notHidden ?? (await show(general));
  const switchOn = () => change(isPicture ? { enable: OnOff.on, position: place } : { enable: OnOff.on });
  const failure = notChanged ?? (isHidden ? await reveal(place) : enable !== OnOff.on ? await switchOn() : undefined);
  const isShown = () => {
    const now = findReferredLayer(ref);
    return now?.enable === OnOff.on && isSameSource(now.source.general, general) && isEqual(now.window, window);
  };
  if (failure?.isInDoubt && (await readSettledLayers(sn)) && isShown()) return { isDone: true };
  if (failure && findReferredLayer(ref))
    changeLayerModel([{ sn, layerId, enable, window: layer.window, osd, source: layer.source }]);
  // What was on air comes back. Without an answer the new picture may be there, and even shown.
  if (failure && isHidden && (!notHidden || notHidden.isInDoubt || !isSameDevice())) {
    const mayDiffer = !notHidden && (!notChanged || notChanged.isInDoubt);
    const { sourceId, sourceType } = layer.source.general;
    const isOld = !mayDiffer || !((await change({ enable: OnOff.off })) ?? (await show({ sourceId, sourceType })));
    if (await reveal(isOld ? layer.window : place, true)) retryUntilDone(revealWhenBack);
  }
  if (failure?.code === ReplyCode.cancelled && isSameProject())
    isInTheWay(findRequestBar([layer], findDeletionBar) ?? 'layer-edit-overtaken');
  if (!isAccepted(sn, failure)) return NOT_DONE;
  await readLayersBack(sn);
  return { isDone: true };
}

/**
 * Draws a template before the device has it there. The device copies the template, and moves its texts to the corner of
 * the screen.
 */
function drawAhead({ osd, layerIdObj }: EditorLayer, { sn, sourceId, sourceType }: SourceItem): LayerOsd | undefined {
  const template =
    sourceType === LayerSourceType.textOSD
      ? readDeviceOsdTemplateList(sn).find(({ id }) => id === sourceId)
      : undefined;
  if (!template) return osd;
  const screen = readDeviceScreenList(sn).find(({ guid }) => guid === layerIdObj.screenGuid);
  const placed = placeTemplate(template, screen?.mosaic.window ?? { x: 0, y: 0 });
  return { ...placed, osdInfo: { ...osd?.osdInfo, ...placed.osdInfo } };
}
