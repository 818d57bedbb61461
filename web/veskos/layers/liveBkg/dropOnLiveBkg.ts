// Drops sources on the edited live background, and says which can become a part of it, and on which output.
import { getBoundingRect, isPointInRect, isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { toast } from '../../../kit/toast/toast';
import { getOutputVisibleRect, type PlacedOutput } from '../../device/geometry/outputGeometry';
import { findSourceInterface } from '../../device/sources/findSourceInterface';
import { closesScreenRing } from '../../device/sources/screenRing';
import type { SourceItem } from '../../device/sources/sourceItems';
import { isPictureSourceType, isScreenSource } from '../../device/sources/sourceKinds';
import { LayerSourceType, LiveBkgType } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { MosaicOutput } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readScreen } from '../../screens/stores/screenStore';
import { addLiveBkgSource, toLiveBkgSource } from './editLiveBkg';
import { isInterlacedSourceUnsupported } from './interlacedLiveBkgs';
import { getLiveBkgKeeper, type KeptLiveBkg, useLiveBkgEditStore } from './liveBkgEditStore';

/** Why a source cannot be dropped. It is empty for a reason that the operator need not read. */
type DropFlaw = MessageId | '' | undefined;

/** The source is a part of its device. For a screen, `sourceId` is the guid. */
function findDropFlaw(
  { sn, sourceType, sourceId }: { sn: string; sourceType: LayerSourceType; sourceId: number | string },
  edited: ScreenRecord,
  item: KeptLiveBkg,
): DropFlaw {
  if (isInterlacedSourceUnsupported(sn, sourceType, Number(sourceId))) {
    businessLogger.warn('检测到隔行信号，禁止拖拽到LiveBKG');
    return 'livebkg-interlaced-not-supported';
  }
  if (sourceId === edited.guid) return '';
  if (!isScreenSource(sourceType)) return undefined;
  const shown = readScreen(String(sourceId));
  if (!shown) return '';
  return item.type === LiveBkgType.interface ? findFlawOnOutput(shown) : findFlawOnScreen(shown, edited);
}

/** Finds why a screen cannot be shown on a single output, which carries no more than one output of another screen. */
function findFlawOnOutput({ mosaic: { outputs } }: ScreenRecord): DropFlaw {
  if (outputs.length === 0) businessLogger.warn('屏幕源数据无效，无法验证');
  return outputs.length === 1 ? undefined : '';
}

/**
 * Finds why a screen cannot be shown over all of the edited one. Each output there can carry a part of one output of
 * the other.
 */
function findFlawOnScreen(shown: ScreenRecord, edited: ScreenRecord): DropFlaw {
  const [from = [], onto = []] = [shown, edited].map(({ mosaic }) => normalizeOutputRects(mosaic.outputs));
  if (from.length === 0 || onto.length === 0) {
    businessLogger.warn('屏幕源或当前屏幕数据无效，无法验证');
    return 'source-drop-unsupported';
  }
  const crowded = findOutputOverlapConflict(from, onto);
  if (!crowded) return undefined;
  const { name, sn, interfaceId } = crowded;
  businessLogger.info(
    `屏幕类型 LiveBKG 验证失败：接口${name || `${sn}-${interfaceId}`}-${sn}-${interfaceId} 被多个接口使用`,
  );
  return 'layer-resource-over-msg';
}

/** Counts the places of outputs from the corner of all of them. */
function normalizeOutputRects<Output extends PlacedOutput>(outputs: readonly Output[]) {
  const { x, y } = getBoundingRect(outputs.map(getOutputVisibleRect));
  return outputs.map((output) => {
    const rect = getOutputVisibleRect(output);
    return { ...output, normalizedRect: { ...rect, x: rect.x - x, y: rect.y - y } };
  });
}

type Normalized = { normalizedRect: Rectangle };

const findOutputOverlapConflict = <Output extends Normalized>(from: readonly Normalized[], onto: readonly Output[]) =>
  onto.find(
    (output) => from.filter((other) => isRectIntersecting(other.normalizedRect, output.normalizedRect)).length > 1,
  );

export interface LiveBkgDropPlan {
  /** The place that the source would cover. */
  window?: Rectangle;
  /** The output, if the drop is allowed. */
  output?: OnDevice<MosaicOutput>;
  refusal?: string;
}

/** Works out what a drop on the edited screen would do now. */
export function planLiveBkgDrop(source: SourceItem, { guid, point }: { guid: string; point: Point }): LiveBkgDropPlan {
  const { currentEditItem: item } = useLiveBkgEditStore.getState();
  const screen = readScreen(guid);
  const output = screen && findLiveBkgOutputTarget(screen, point);
  if (!output || item?.screenGuid !== guid) return {};
  const outputs = screen.mosaic.outputs.map(getOutputVisibleRect);
  const window = item.type === LiveBkgType.screen ? getBoundingRect(outputs) : getOutputVisibleRect(output);
  const shown = isScreenSource(source.sourceType) ? findShownScreen(source) : undefined;
  const flaw = findDropFlaw({ ...source, sourceId: shown?.guid ?? source.sourceId }, screen, item);
  const refusal = flaw ? formatMessage({ id: flaw }) : findRefusal(source, screen, output, item);
  return flaw === undefined && !refusal ? { window, output } : { window, refusal };
}

export function findLiveBkgOutputTarget({ mosaic }: ScreenRecord, point: Point): OnDevice<MosaicOutput> | undefined {
  // A point on the line between two outputs belongs to the one that begins there.
  const inside = { x: point.x + 0.5, y: point.y + 0.5 };
  return mosaic.outputs.find((output) => isPointInRect(inside, getOutputVisibleRect(output)));
}

const findShownScreen = ({ sn, sourceId }: SourceItem) =>
  readDeviceScreenList(sn).find(({ screenId }) => screenId === sourceId);

const nameOf = (sn: string) => readDeviceBaseInfo(sn)?.deviceName ?? sn;

const NEVER_LIVE: readonly LayerSourceType[] = [LayerSourceType.liveBKG, LayerSourceType.textOSD];

function findRefusal(
  source: SourceItem,
  { guid, snList }: ScreenRecord,
  output: OnDevice<MosaicOutput>,
  item: KeptLiveBkg,
): string | undefined {
  const { sn, sourceType } = source;
  const keeper = getLiveBkgKeeper(item, snList);
  if (NEVER_LIVE.includes(sourceType)) return formatMessage({ id: 'source-drop-unsupported' });
  const isItself = isScreenSource(sourceType) && findShownScreen(source)?.guid === guid;
  if (!isItself && closesScreenRing(source, guid)) return formatMessage({ id: 'source-drop-ring' });
  const shower = item.type === LiveBkgType.screen ? keeper : output.sn;
  if (sn !== shower) return formatMessage({ id: 'source-drop-foreign-place' }, { deviceName: nameOf(shower) });
  const sameNumber = { sourceId: output.interfaceId, sourceType: LayerSourceType.input };
  const isMistaken = output.sn !== keeper && holdsSource(keeper, sameNumber);
  if (!isMistaken && (sn === keeper || !holdsSource(keeper, source))) return undefined;
  return formatMessage({ id: 'livebkg-same-number' }, { deviceName: nameOf(keeper) });
}

/**
 * Whether a device has this source as its own. A live background is kept by one device of its screen, and names outputs
 * and sources by id alone. So that device would take what has the same id on another device for its own.
 */
function holdsSource(sn: string, { sourceId, sourceType }: SourceReference): boolean {
  if (isPictureSourceType(sourceType)) return readDevicePictureList(sn).some(({ pictureId }) => pictureId === sourceId);
  if (isScreenSource(sourceType)) return readDeviceScreenList(sn).some(({ screenId }) => screenId === sourceId);
  return findSourceInterface(sourceId, sourceType, readDeviceInterfaceList(sn)) !== undefined;
}

/** Says in the log what the page does not know, but needs for showing a screen inside another one. */
function describeLackOfData(source: SourceItem, editedGuid: string): string | undefined {
  const snList = readScreen(editedGuid)?.snList ?? [];
  if (snList.length === 0) return '未找到激活屏幕设备信息，无法添加 LiveBKG 源';
  if (!snList.includes(source.sn)) return `未找到设备信息: sn=${source.sn}`;
  return findShownScreen(source) ? undefined : '无法获取信号信息，无法添加 LiveBKG 源';
}

/**
 * Drops a source on the edited screen. False when nothing has changed. Where there is a reason, the operator has been
 * told.
 */
export function dropOnLiveBkg(source: SourceItem, place: { guid: string; point: Point }): boolean {
  const { window, output, refusal } = planLiveBkgDrop(source, place);
  if (refusal) toast.warning(refusal);
  if (!window) businessLogger.warn('未找到匹配的输出接口', place);
  const lack = isScreenSource(source.sourceType) && describeLackOfData(source, place.guid);
  if (lack) businessLogger.warn(lack);
  const isAdded = output !== undefined && addLiveBkgSource(toLiveBkgSource(source, output.interfaceId));
  if (isAdded) {
    const { sn, interfaceId: outputId } = output;
    businessLogger.info(`LiveBKG 图层添加成功: sourceId=${source.sourceId}, outputId=${outputId}, sn=${sn}`);
  }
  return isAdded;
}

/**
 * Puts the source on the first output that is free, or else on the first that takes it, for operators without a
 * pointer.
 */
export function putSourceOnLiveBkg(source: SourceItem): boolean {
  const { currentEditItem: item } = useLiveBkgEditStore.getState();
  const screen = item && readScreen(item.screenGuid);
  if (!screen) return false;
  const isTaken = ({ interfaceId }: MosaicOutput) => item.sourceList.some(({ outputId }) => outputId === interfaceId);
  const outputs = screen.mosaic.outputs.toSorted((a, b) => Number(isTaken(a)) - Number(isTaken(b)));
  const places = outputs.map((output) => {
    const { x, y, width, height } = getOutputVisibleRect(output);
    return { guid: screen.guid, point: { x: x + width / 2, y: y + height / 2 } };
  });
  const place = places.find((each) => planLiveBkgDrop(source, each).output) ?? places[0];
  return place !== undefined && dropOnLiveBkg(source, place);
}
