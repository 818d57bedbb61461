import { OnOff } from '../../../veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../veskos/foundation/enums/source';
import { SignalState, SourceLinkMode, SourceType } from '../../model/enums';
import { DEFAULT_SOURCE_TYPE, type SignalRecord, type SourceCrop, type SourceThumb } from './records';
import { cropIdOf } from './sourceKeys';

const isOnlineSource = ({ state }: SourceThumb): boolean => state === SignalState.haveSignal;

export const keepOnlineSources = (thumbs: readonly SourceThumb[]): SourceThumb[] => thumbs.filter(isOnlineSource);

/** The link of a source. Some devices say only that a source is linked, and not to what. */
function toLinkInfo({ linkInfo, isLink, sourceId, sn }: SourceThumb): SignalRecord['linkInfo'] {
  if (linkInfo || isLink !== SourceLinkMode.link) return linkInfo;
  const sourceInfo = { identify: '', sourceId, sourceType: LayerSourceType.empty, sn };
  return { isLink, shared: OnOff.off, sourceInfo };
}

function describeThumb(thumb: SourceThumb): SignalRecord {
  const { sn, sourceId, sourceType = DEFAULT_SOURCE_TYPE, state, type, capacity, linkState, name } = thumb;
  const { actualThumbTiming, presetThumbTiming, threeD, crops = [], backupData, audio, sourceDisabled } = thumb;
  return {
    sn,
    interfaceId: sourceId,
    sourceType,
    state,
    type,
    linkState,
    general: { name },
    auxiliaryInfo: { online: isOnlineSource(thumb) ? 1 : 0, connectorInfo: { type, capacity } },
    actualThumbTiming,
    presetThumbTiming,
    threeD,
    linkInfo: toLinkInfo(thumb),
    crops,
    backupData,
    audio,
    sourceDisabled,
    sourceIp: thumb.sourceIp,
    ...(thumb.ownCrop && describeCrop(thumb.ownCrop)),
  };
}

const describeCrop = (crop: SourceCrop) => ({
  interfaceId: crop.cropIdObj?.sourceId ?? 0,
  cropId: crop.cropId,
  cropIdObj: crop.cropIdObj,
  cropInfo: crop,
});

/** The records of sources. A source that did not change keeps its record, so that nothing is drawn anew for it. */
const recordOfThumb = new WeakMap<SourceThumb, SignalRecord>();
const recordOfCrop = new WeakMap<SourceCrop, { parent: SourceThumb; record: SignalRecord }>();

export function toSignalRecord(thumb: SourceThumb): SignalRecord {
  const known = recordOfThumb.get(thumb);
  if (known) return known;
  const record = describeThumb(thumb);
  recordOfThumb.set(thumb, record);
  return record;
}

/** Makes the record of a crop, which has the signal of its input. */
export function toCropSignalRecord(crop: SourceCrop, parent: SourceThumb): SignalRecord {
  const known = recordOfCrop.get(crop);
  if (known?.parent === parent) return known.record;
  const { cropId, cropIdObj, name, backupData } = crop;
  const own = { cropId, cropIdObj, cropInfo: crop, general: { name }, crops: [], backupData };
  const record = { ...toSignalRecord(parent), ...own, sourceType: SourceType.crop };
  recordOfCrop.set(crop, { parent, record });
  return record;
}

/** Lists the crops of a source, each once. Those without an id cannot be told apart, and all stay. */
export function cropsOf({ crops = [] }: Pick<SourceThumb, 'crops'>): SourceCrop[] {
  const seen = new Set<number>();
  return crops.filter((crop) => {
    const id = cropIdOf(crop);
    if (id < 0) return true;
    return !seen.has(id) && seen.add(id);
  });
}

/** A source with its crops. */
export interface SourceUnit {
  main: SignalRecord;
  crops: readonly SignalRecord[];
}

const unitOfThumb = new WeakMap<SourceThumb, SourceUnit>();

export function toSourceUnit(thumb: SourceThumb): SourceUnit {
  const known = unitOfThumb.get(thumb);
  if (known) return known;
  const unit = { main: toSignalRecord(thumb), crops: cropsOf(thumb).map((crop) => toCropSignalRecord(crop, thumb)) };
  unitOfThumb.set(thumb, unit);
  return unit;
}

export const markSourceDisabled = (signal: SignalRecord, disabled?: boolean): SignalRecord =>
  disabled ? { ...signal, sourceDisabled: true } : signal;

/** Makes the page's entries in the menu of a source. */
export type SignalMenuSlot<Node = unknown> = (of: { signal: SignalRecord; groupId: number; isCrop: boolean }) => Node;

/** What a source card needs for its menu. Without a slot it has none. */
export function signalMenuOptions<Node>(
  isCrop: boolean,
  signalMenuSlot: SignalMenuSlot<Node> | undefined,
  signal: SignalRecord,
  groupId: number,
) {
  if (!signalMenuSlot) return { isShowSignalMenu: false } as const;
  return { isShowSignalMenu: true, moreActionNode: signalMenuSlot({ signal, groupId, isCrop }) } as const;
}
