import { clamp } from '../../../common/clamp';
import type { Rectangle } from '../../../common/geometry/shapes';
import { toast } from '../../../kit/toast/toast';
import { isSuccess } from '../../api/client/serviceReply';
import { isStillLayerSupported } from '../../device/capabilities/layerFeatures';
import { getCoveredOutputs, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { findScreenLogoLayer, isBackgroundLayer, isVideoLayer } from '../../device/layerRules/layerLookup';
import { isEmptyScreen } from '../../device/screenRules/screenLookup';
import { findSourceInterface } from '../../device/sources/findSourceInterface';
import {
  findLayerForSource,
  isPictureSourceOnKeyFrameLayer,
  isSameLayerSource,
} from '../../device/sources/layerSource';
import { isLogoSource, isPictureSourceType, isScreenSource, usesPicturePrefix } from '../../device/sources/sourceKinds';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { DeviceKey, OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { createLayers } from '../../layers/actions/createLayers';
import { EDIT_TIMEOUT_MS, isAffordable } from '../../layers/actions/editRequests';
import { isInTheWay } from '../../layers/actions/isInTheWay';
import { findReferredLayer, refTo } from '../../layers/actions/layerRefs';
import { giveSource } from '../../layers/actions/replaceLayerSource';
import type { NewLayerEntry } from '../../layers/actions/sendCreation';
import { assessCreation, assessSources } from '../../layers/assess/layerQuestions';
import { switchLayer } from '../../layers/attributes/backgroundSettings';
import { nameSetting } from '../../layers/attributes/layerNames';
import { isBkgDropUnsupported } from '../../layers/drop/isBkgDropUnsupported';
import { findReplaceRefusal, findSourceObstacle, sayWhosePlace } from '../../layers/drop/planDrop';
import type { EditorLayer } from '../../layers/editorTypes';
import { inTurn } from '../../layers/history/inTurn';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findDeletionBar, findLayerSceneBar } from '../../layers/lookups/editBars';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import type { KeyCommand } from '../../worker/protocol';
import { readKeySourceType } from '../keySourceType';

type ChosenSource = OnDevice<SourceReference>;

/** What a source key changes: the source of a layer, or a new layer that takes the place of one on another device. */
export type SourceChange =
  | { layer: EditorLayer; entry?: undefined; source: ChosenSource }
  | { layer: EditorLayer | undefined; entry: NewLayerEntry; source: ChosenSource };

/**
 * Works out what the key of a source does to the selected layers. Of several, the topmost one on the source's device
 * gets it. Gives nothing when the key does nothing; the operator has then been told any reason that is not plain to see.
 */
export function planSourceChange({ payload }: KeyCommand, selected: readonly EditorLayer[]): SourceChange | undefined {
  const { layerList } = useEditorStore.getState();
  const { id, deviceSN: sn, type, parentId } = payload ?? {};
  const target = findLayerForSource(selected, sn ?? '', layerList);
  const screen = findEditorScreen(target?.layerIdObj.screenGuid);
  if (target && (!id || !sn)) logger.info(`跨设备换源指令错误，缺少id或者deviceSN${id},${sn}`);
  if (!target || !screen || !id || !sn || isEmptyScreen(screen)) return undefined;
  // The keys of background pictures have a type of their own, and no others work on backgrounds.
  const isForOther = isBackgroundLayer(target) !== (Number(type) === LayerSourceType.bkgPicture);
  if (isInTheWay(isForOther ? 'source-drop-unsupported' : undefined)) return undefined;

  const named = { id: Number(id), type: Number(type), deviceSN: sn, parentId: parentId as number | undefined };
  const sourceType = readKeySourceType(named);
  const source = { sn, sourceId: Number(id), sourceType };
  const { screenGuid, sceneType } = target.layerIdObj;
  const isLogo = isLogoSource(named);
  // A region has one logo, whichever layer is selected.
  const old = isLogo ? findScreenLogoLayer(layerList, screenGuid, sceneType) : target;
  const refusal =
    say(isSourceThere(source) ? undefined : 'desk-key-target-gone') ??
    (isLogo
      ? say(findLogoBar(target, old) ?? findSourceObstacle(source, screen))
      : findRefusal(source, screen, target));
  if (refusal) {
    toast.warning(refusal);
    return undefined;
  }
  if (old?.sn === sn) return { layer: old, source };
  const entry = toSuccessor(source, screen, old ?? target);
  if (entry) return { layer: old, entry, source };
  toast.warning(sayWhosePlace(screen.sn));
  return undefined;
}

const say = (id: MessageId | undefined) => id && formatMessage({ id });

function findRefusal(source: ChosenSource, screen: ScreenRecord, layer: EditorLayer): string | undefined {
  // Logos and texts show no other kind of source.
  const isUnsupported = !isBackgroundLayer(layer) && (!isVideoLayer(layer) || isBkgDropUnsupported(source));
  return say(isUnsupported ? 'source-drop-unsupported' : undefined) ?? findReplaceRefusal(source, screen, layer, true);
}

const findLogoBar = (selected: EditorLayer, old: EditorLayer | undefined): MessageId | undefined =>
  findLayerSceneBar(selected) ??
  (selected.isLock === OnOff.on ? 'layer-edit-locked' : undefined) ??
  (old && findDeletionBar(old));

function isSourceThere({ sn, sourceId, sourceType }: ChosenSource): boolean {
  if (isScreenSource(sourceType)) return readDeviceScreenList(sn).some(({ screenId }) => screenId === sourceId);
  if (isPictureSourceType(sourceType)) {
    return readDevicePictureList(sn).some(({ pictureId }) => pictureId === sourceId);
  }
  return findSourceInterface(sourceId, sourceType, readDeviceInterfaceList(sn)) !== undefined;
}

const readLogoName = ({ sn, sourceId, sourceType }: ChosenSource) =>
  sourceType === LayerSourceType.Logo
    ? readDevicePictureList(sn).find(({ pictureId }) => pictureId === sourceId)?.general.name
    : undefined;

/** Makes the entry of a layer on the device of the source, because a device shows only its own sources. */
function toSuccessor(source: ChosenSource, screen: ScreenRecord, like: EditorLayer): NewLayerEntry | undefined {
  const { sn, sourceId, sourceType } = source;
  const share = screen.deviceList.find((device) => device.sn === sn);
  if (!share) return undefined;
  const isLogo = sourceType === LayerSourceType.Logo;
  const { sceneType, attachScreenType } = like.layerIdObj;
  const type = isLogo ? LayerTypeBit.logo : like.layerIdObj.type;
  const isPicture = isLogo || usesPicturePrefix(sourceType, type);
  const general = { sourceId, sourceType };
  return {
    layerIdObj: { type, sceneType, attachScreenId: share.screenInfo.screenId, attachScreenType },
    namePrefix: `${formatMessage({ id: isPicture ? 'picture-prefix' : 'create-layer-name-prefix' })} `,
    general: { name: isLogo ? (readLogoName(source) ?? '') : like.general.name },
    source: { general, primary: general },
    window: toOwnOutputs(sn, screen, like.window),
    sn,
    keyPosition: like.keyPosition,
  };
}

/**
 * Gives the place for a layer that moves to this device: the old one, or else the nearest on its first output. On those of
 * other devices it would not be seen.
 */
function toOwnOutputs(sn: string, { mosaic }: ScreenRecord, window: Rectangle): Rectangle {
  const own = mosaic.outputs.filter((output) => output.sn === sn);
  const [first] = own;
  if (!first || getCoveredOutputs(window, own).length > 0) return window;
  const area = getOutputVisibleRect(first);
  const move = (from: number, start: number, room: number) => clamp(from, start, start + Math.max(room, 0));
  return {
    ...window,
    x: move(window.x, area.x, area.width - window.width),
    y: move(window.y, area.y, area.height - window.height),
  };
}

const rename = (layer: EditorLayer, name: string) => nameSetting.toEdit([layer], (general) => ({ ...general, name }));

/**
 * Gives a layer another source of its own device. A background that is off is shown, as after a drop on it, and a logo
 * is named after its new picture.
 */
export function replaceSource(layer: EditorLayer, chosen: ChosenSource): Promise<boolean> {
  const { sn, sourceId, sourceType } = chosen;
  const name = readLogoName(chosen);
  const ref = refTo(layer);
  const source = { general: { sourceId, sourceType } };
  // The edits before may have given the layer this source, or another one.
  const edit: LayerEdit = async () => {
    const now = findReferredLayer(ref);
    if (!now) return NOT_DONE;
    const change = { sn, layerId: now.layerId, source };
    const hasStillLayers = isStillLayerSupported(sn, readDeviceBaseInfo(sn)?.modelId);
    if (isSameLayerSource(change, [now], hasStillLayers)) {
      logger.info('新旧源相同，不做换源处理');
      return { isDone: true };
    }
    const verdict = await assessSources([change], { sn, timeoutMs: EDIT_TIMEOUT_MS });
    if (!isSuccess(verdict)) logger.error(`[资源评估插件][WorkerBridge] 图层换源评估失败：${JSON.stringify(verdict)}`);
    if (!isAffordable(verdict, now)) return NOT_DONE;
    logger.info(`[perf][layer-source-replace]: replace start ${JSON.stringify([sourceType])}`);
    const result = await inTurn(() => giveSource(ref, source), ...(name ? [rename(now, name)] : []))();
    logger.info(`图层换源参数：${JSON.stringify(change)}\n图层换源结果：${result.isDone}`);
    if (result.isDone && isPictureSourceOnKeyFrameLayer({ source }, now)) {
      toast.warning(formatMessage({ id: 'layer-key-frame-static-replace-tip' }));
    }
    return result;
  };
  return runLayerEdits(
    [layer],
    [
      isBackgroundLayer(layer)
        ? inTurn(
            edit,
            switchLayer(layer, () => OnOff.on),
          )
        : edit,
    ],
  );
}

/** Makes a layer, and deletes the one that it replaces once it is there. Nothing is lost when the new one is refused. */
export async function makeSuccessor(
  entry: NewLayerEntry,
  old: EditorLayer | undefined,
  like: EditorLayer,
): Promise<DeviceKey[]> {
  const { sn = '' } = entry;
  const passes = async () =>
    isAffordable(await assessCreation([entry], { sn, timeoutMs: EDIT_TIMEOUT_MS }), { ...like, sn });
  logger.info(`[perf][layer-source-replace]: replace start ${JSON.stringify([entry.source.general.sourceType])}`);
  const made = await createLayers(sn, [entry], { passes, replaces: old });
  const isLogo = entry.layerIdObj.type === LayerTypeBit.logo;
  if (isLogo && made.length === 0) logger.error(`Logo换源创建图层失败：${JSON.stringify(entry)}`);
  return made;
}
