// What the cards and rows of the source list say about a source, and where its live picture is to be found.
import { clamp } from '../../../common/clamp';
import { isKitIconName, type KitIconName } from '../../../kit/controls/iconFont';
import type { CropperInfo } from '../../../kit/video/VideoPlayService';
import { RATIO_SCALE } from '../../../veskos/api/contract/fields';
import { findEchoWindow } from '../../../veskos/device/echo/echoWindow';
import { cropSize } from '../../../veskos/device/geometry/cropSize';
import { ThreeDSourceFormat } from '../../../veskos/foundation/enums/colour';
import type { OnOff } from '../../../veskos/foundation/enums/screen';
import { InterlaceMode } from '../../../veskos/foundation/enums/timing';
import { CROP_MIN_SIZE } from '../../../veskos/foundation/tables/canvasLimits';
import { INTERFACE_ICON_CLASS } from '../../../veskos/foundation/tables/interfaceIcons';
import type { EchoEntry } from '../../../veskos/foundation/types/echo';
import { INTERFACE_TYPE_NAME, LINK_TYPE_NAME } from '../../model/connectors';
import { InterfaceType, SignalState, SourceLinkMode, SourceType } from '../../model/enums';
import type { SignalRecord } from '../model/records';
import { isCropSignal } from '../model/sourceKeys';

/** The live pictures of one device. */
export interface InputEchoParams {
  sn: string;
  /** Whether the operator wants live pictures. */
  echoState: OnOff;
  layersEcho: readonly EchoEntry[];
  isVirtualDevice?: boolean;
}

export const NOT_KNOWN = '--';

const TIMED_STATES: readonly (SignalState | undefined)[] = [
  SignalState.haveSignal,
  SignalState.haveSignalBackup,
  SignalState.haveSignalCopy,
  SignalState.superLoad,
];

/** The kinds that the streams call inputs. A source that is merged from several inputs is listed among these too. */
const SHOWN_AS_INPUTS: readonly SourceType[] = [SourceType.input, SourceType.crop, SourceType.splice];

export const getConnectorType = ({ type, auxiliaryInfo }: SignalRecord): InterfaceType | undefined =>
  auxiliaryInfo.connectorInfo.type ?? type;

export const isLinkedSignal = ({ linkInfo }: SignalRecord): boolean => linkInfo?.isLink === SourceLinkMode.link;

/** Gives the timing of the picture, such as 1920x1080i@50Hz. */
export function formatSourceTiming(signal: SignalRecord, empty = NOT_KNOWN): string {
  const { actualThumbTiming: timing, state, cropIdObj, cropInfo } = signal;
  const type = getConnectorType(signal);
  // Devices leave out a timing that they do not know, which makes it all zeros.
  if (!timing?.width || !timing.height || !timing.frame) return empty;
  const { width, height, frame, interlaced } = timing;
  if (type === InterfaceType.USB3 || TIMED_STATES.includes(state)) {
    const crop = cropIdObj && cropInfo?.crop;
    const size = crop ? cropSize(timing, crop, CROP_MIN_SIZE) : timing;
    return `${size.width}x${size.height}${interlaced === InterlaceMode.Interlaced ? 'i' : ''}@${frame}Hz`;
  }
  return type === InterfaceType.MosaicSource ? `${width}x${height}@${frame}Hz` : empty;
}

export function formatConnector(signal: SignalRecord): string {
  const type = getConnectorType(signal);
  return (type !== undefined && INTERFACE_TYPE_NAME[type]) || NOT_KNOWN;
}

/** The icon of a source, which is that of its connector. A camera on the network has one of its own. */
export function findSignalIcon(signal: SignalRecord): KitIconName | undefined {
  if (signal.sourceType === SourceType.IPC) return 'ptz-none';
  const icon = INTERFACE_ICON_CLASS[getConnectorType(signal) ?? InterfaceType.INVALID] ?? '';
  return isKitIconName(icon) ? icon : undefined;
}

export const formatLinkWidth = ({ auxiliaryInfo }: SignalRecord): string =>
  LINK_TYPE_NAME[auxiliaryInfo.connectorInfo.capacity ?? -1] ?? NOT_KNOWN;

/**
 * Finds the device that shows the source. A linked source may not name its device, which is then the only other one. If
 * it names one that is away, no other device has its picture.
 */
export function findSourceEchoParams(
  { sn, linkInfo }: Pick<SignalRecord, 'sn' | 'linkInfo'>,
  all: readonly InputEchoParams[] = [],
): InputEchoParams | undefined {
  if (linkInfo?.isLink !== SourceLinkMode.link) return all.find((one) => one.sn === sn);
  const { sn: linkedSn, identify } = linkInfo.sourceInfo ?? {};
  const linked = linkedSn ? all.find((one) => one.sn === linkedSn) : undefined;
  if (linked || identify) return linked;
  const others = all.filter((one) => one.sn !== sn);
  return sn && others.length === 1 ? others[0] : undefined;
}

/**
 * Finds the picture of a source in the streams. They show the input of a crop, from which the crop is cut out. A linked
 * source has another number on the device that shows it.
 */
export function findSignalWindow(signal: SignalRecord, params: InputEchoParams | undefined) {
  const { linkInfo, interfaceId, sourceType } = signal;
  const linked = isLinkedSignal(signal) ? linkInfo?.sourceInfo : undefined;
  const id = Number(linked?.sourceId ?? interfaceId);
  if (!id) return undefined;
  const isInternal =
    Number(linked?.sourceType) !== SourceType.input && getConnectorType(signal) === InterfaceType.InterSource;
  const input = isInternal ? SourceType.internal : SourceType.input;
  const type = SHOWN_AS_INPUTS.includes(sourceType) ? input : sourceType;
  // With this record, a camera never gets the window that it shares with others.
  return findEchoWindow(type, id, params?.layersEcho, { source: { general: { sourceType: type, sourceId: id } } });
}

/** The part of the input that a crop shows, in pixels. */
export function getCropRect({ cropInfo, actualThumbTiming: timing }: SignalRecord): CropperInfo | undefined {
  const crop = cropInfo?.crop;
  if (!crop || !timing?.width || !timing.height) return undefined;
  const toPlace = (length: number, ratio: number) =>
    clamp(Math.round((length * ratio) / RATIO_SCALE), 0, length - CROP_MIN_SIZE);
  return {
    x: toPlace(timing.width, crop.xRatio),
    y: toPlace(timing.height, crop.yRatio),
    ...cropSize(timing, crop, CROP_MIN_SIZE),
    sourceW: timing.width,
    sourceH: timing.height,
  };
}

/** Whether the picture of a main source is really that of its backup. */
export function isBackupInUse(signal: SignalRecord): boolean {
  const { backupData: pair, interfaceId, cropId } = signal;
  if (!pair) return false;
  const isCrop = isCropSignal(signal);
  const [ownId, ownType] = isCrop ? [Number(cropId), SourceType.crop] : [interfaceId, SourceType.input];
  const isPrimary = pair.primarySourceId === ownId && Number(pair.primarySourceType) === ownType;
  return isPrimary && pair.backupSourceId === pair.usingSourceId && pair.backupSourceType === pair.usingSourceType;
}

export const isThreeDSource = (threeD: SignalRecord['threeD']): boolean =>
  ![undefined, ThreeDSourceFormat.none, ThreeDSourceFormat.FromInput].includes(threeD?.actualSource.sourceFormat);

/** The state of a source, for the lamp beside its name. */
export function getSignalLook(state: SignalState | undefined): 'online' | 'overload' | 'unstable' | 'offline' {
  if (state === SignalState.haveSignal || state === SignalState.haveSignalCopy) return 'online';
  if (state === SignalState.superLoad) return 'overload';
  return state === SignalState.astableSignal || state === SignalState.astableSignalCopy ? 'unstable' : 'offline';
}
