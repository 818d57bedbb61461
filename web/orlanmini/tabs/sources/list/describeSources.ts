// Makes the records of the source list from what the switcher tells. A record that did not change gives the same source
// as before, so that nothing is drawn anew for it.
import { getSlotName, getSubcardDisplayName } from '../../../../veskos/device/cards/describedCardNames';
import { groupDeviceInputs, selectLinkedInterfaces } from '../../../../veskos/device/connectors/inputGroups';
import { takeOriginSignal } from '../../../../veskos/device/connectors/originSignal';
import { attachSourceBackupData } from '../../../../veskos/device/sources/sourceBackupData';
import { IpcDecoderError } from '../../../../veskos/foundation/enums/ipCamera';
import { InterlaceMode } from '../../../../veskos/foundation/enums/timing';
import type { InterfaceRecord, ThumbTiming } from '../../../../veskos/foundation/types/interface';
import type { CropSourceRecord, IpCameraInput, SourceGroup } from '../../../../veskos/foundation/types/source';
import type { SourceBackupRecord } from '../../../../veskos/foundation/types/sourceBackup';
import type { FormatPageMessage } from '../../../messages/lookup';
import { InterfaceType, SignalState, SourceType } from '../../../model/enums';
import {
  BUILTIN_PARENT_ID,
  type GroupNode,
  isTopLevelParent,
  ROOT_PARENT_ID,
  type SourceCrop,
  type SourceThumb,
} from '../../../sources/model/records';
import { joinSourceKey, makeSourceKey } from '../../../sources/model/sourceKeys';
import type { ListedSources } from '../../../sources/model/sourceListStore';
import { isOrigin } from '../switcher/followOrigins';
import type { SwitcherState } from '../switcher/switcherStore';

/** The first id of the device's own groups, far above those that it gives to the operator's. */
export const FIRST_BUILTIN_GROUP_ID = 1_000_000;
const CAMERA_GROUP_ID = FIRST_BUILTIN_GROUP_ID + 10_000;
const LINKED_GROUP_ID = FIRST_BUILTIN_GROUP_ID + 20_000;

/** The page's language, as far as the list needs it. */
export interface Wording {
  formatMessage: FormatPageMessage;
  /** The language of the names that devices give to their cards, which they have in two. */
  locale: string;
}

type Described = Pick<
  SwitcherState,
  'origins' | 'interfaces' | 'cameras' | 'groups' | 'backups' | 'device' | 'description'
>;

const isMerged = ({ auxiliaryInfo }: InterfaceRecord) =>
  auxiliaryInfo.connectorInfo.type === InterfaceType.MosaicSource;

/** Has a crop name its input, also where the switcher says this only by listing the crop there. */
const withInput = <Crop extends CropSourceRecord>(crop: Crop, sourceId: number): Crop =>
  crop.cropIdObj.sourceId ? crop : { ...crop, cropIdObj: { sourceId } };

const thumbs = new WeakMap<InterfaceRecord, { backups: readonly SourceBackupRecord[]; thumb: SourceThumb }>();

function toInputThumb(record: InterfaceRecord, backups: readonly SourceBackupRecord[], sn: string): SourceThumb {
  const known = thumbs.get(record);
  if (known?.backups === backups) return known.thumb;
  const [{ backupData, crops = [] } = record as ReturnType<typeof attachSourceBackupData>[number]] =
    attachSourceBackupData([record], backups);
  const { general, auxiliaryInfo, state, linkState, linkInfo, actualThumbTiming, presetThumbTiming, threeD } = record;
  const thumb: SourceThumb = {
    sourceId: record.interfaceId,
    sourceType: isMerged(record) ? SourceType.splice : SourceType.input,
    name: general.name || auxiliaryInfo.alias,
    type: auxiliaryInfo.connectorInfo.type,
    capacity: auxiliaryInfo.connectorInfo.capacity,
    isLink: linkInfo?.isLink,
    audio: record.audio,
    crops: crops.map((crop) => withInput(crop, record.interfaceId)),
    sn,
    state,
    linkState,
    linkInfo,
    actualThumbTiming,
    presetThumbTiming,
    threeD,
    backupData,
  };
  thumbs.set(record, { backups, thumb });
  return thumb;
}

const linkedRecords = new WeakMap<InterfaceRecord, { atOrigin: unknown; record: InterfaceRecord }>();

/** Gives a linked input the name and signal that it has on its own device, and says which device that is. */
function toLinkedRecord(input: InterfaceRecord, origins: Described['origins']): InterfaceRecord {
  const { sourceInfo } = input.linkInfo;
  const { identify, sourceId } = sourceInfo ?? {};
  const origin = identify ? origins.find(({ device }) => isOrigin(device, identify)) : undefined;
  const interfaces = origin?.interfaces;
  const atOrigin = interfaces?.find(({ interfaceId }) => interfaceId === sourceId) ?? interfaces?.length;
  const known = linkedRecords.get(input);
  if (known && known.atOrigin === atOrigin) return known.record;
  const atDevice = takeOriginSignal(input, () => interfaces);
  // Switchers know the other device by its address only, and the live pictures are listed by serial number.
  const linkInfo = {
    ...input.linkInfo,
    sourceInfo: sourceInfo && { ...sourceInfo, sn: origin?.device.sn ?? sourceInfo.sn },
  };
  const record = { ...atDevice, linkInfo };
  linkedRecords.set(input, { atOrigin, record });
  return record;
}

const cropThumbs = new WeakMap<SourceCrop, { parent: SourceThumb; thumb: SourceThumb }>();

/** Makes the source for a crop that a group lists by itself. It has the signal of its input. */
function toCropThumb(crop: SourceCrop, parent: SourceThumb): SourceThumb {
  const known = cropThumbs.get(crop);
  if (known?.parent === parent) return known.thumb;
  const { name, backupData } = crop;
  const own = {
    sourceId: Number(crop.cropId),
    sourceType: SourceType.crop,
    name,
    backupData,
    crops: [],
    ownCrop: crop,
  };
  const thumb = { ...parent, ...own };
  cropThumbs.set(crop, { parent, thumb });
  return thumb;
}

function toHost(url: string): string {
  try {
    return new URL(url).hostname;
  } catch {
    return url;
  }
}

const cameraThumbs = new WeakMap<IpCameraInput, SourceThumb>();

function toCameraThumb(camera: IpCameraInput, sn: string): SourceThumb {
  const known = cameraThumbs.get(camera);
  if (known) return known;
  const { sourceId, name, url, state, width, height, frame } = camera;
  const timing = { width, height, frame, interlaced: InterlaceMode.LineByLine } as ThumbTiming;
  const thumb: SourceThumb = {
    sourceId,
    sourceType: SourceType.IPC,
    type: InterfaceType.ETH,
    name,
    sn,
    sourceIp: toHost(url),
    actualThumbTiming: timing,
    state: state === IpcDecoderError.EN_NO_ERROR ? SignalState.haveSignal : SignalState.noSignal,
  };
  cameraThumbs.set(camera, thumb);
  return thumb;
}

const lostThumbs = new Map<string, SourceThumb>();

/** Makes a source for a member that the switcher lacks, as when a card was pulled out. The group keeps it. */
function toLostThumb(sourceId: number, sourceType: SourceType, sn: string): SourceThumb {
  const key = `${sn} ${joinSourceKey(sourceId, sourceType)}`;
  const thumb = lostThumbs.get(key) ?? {
    sourceId,
    sourceType,
    sn,
    name: '--',
    state: SignalState.noSignal,
    sourceDisabled: true,
  };
  lostThumbs.set(key, thumb);
  return thumb;
}

/**
 * Finds the parent of a group. One that is reported inside itself, or in a group that is not there, stands at the top,
 * so that none gets lost.
 */
function findSoundParent(group: SourceGroup, byId: ReadonlyMap<number, SourceGroup>): number {
  const passed = new Set([group.groupId]);
  for (let id = group.parentId; !isTopLevelParent(id); ) {
    const parent = byId.get(id);
    if (!parent || passed.has(id)) return ROOT_PARENT_ID;
    passed.add(id);
    id = parent.parentId;
  }
  return isTopLevelParent(group.parentId) ? ROOT_PARENT_ID : group.parentId;
}

/** Nests the operator's groups, each level in the order that the switcher has for it. */
function nestGroups(groups: readonly SourceGroup[], listMembers: (group: SourceGroup) => SourceThumb[]): GroupNode[] {
  const byId = new Map(groups.map((group) => [group.groupId, group]));
  const childrenOf = new Map<number, SourceGroup[]>();
  for (const group of groups.toSorted((a, b) => (a.order ?? 0) - (b.order ?? 0))) {
    const parentId = findSoundParent(group, byId);
    childrenOf.set(parentId, [...(childrenOf.get(parentId) ?? []), group]);
  }
  const listBelow = (parentId: number): GroupNode[] =>
    (childrenOf.get(parentId) ?? []).map((group) => {
      const { groupId, groupName } = group;
      return { groupId, groupName, parentId, sourceList: listMembers(group), children: listBelow(groupId) };
    });
  return listBelow(ROOT_PARENT_ID);
}

/** Lists the switcher's sources in groups: by card, for cameras and linked inputs, and the operator's own. */
export function describeSources(state: Described, { formatMessage, locale }: Wording): ListedSources {
  const { interfaces, origins, cameras, groups, backups, device, description } = state;
  const sn = device?.sn ?? '';
  const sources = new Map<string, SourceThumb>();
  const builtin: GroupNode[] = [];

  function addBuiltin(groupId: number, groupName: string, members: readonly SourceThumb[]): void {
    if (members.length === 0) return;
    for (const thumb of members) sources.set(makeSourceKey(thumb), thumb);
    builtin.push({ groupId, groupName, parentId: BUILTIN_PARENT_ID, sourceList: members });
  }

  for (const { list } of groupDeviceInputs(interfaces, device ?? {}, 'bySlot')) {
    const slotId = list[0]?.interfaceIdObj.slotId ?? 0;
    const card = device?.subcards.find((one) => one.slotId === slotId);
    const name = list.every(isMerged)
      ? formatMessage({ id: 'mosaic-merged-source' })
      : card
        ? getSubcardDisplayName(card, description, locale)
        : getSlotName(slotId, description);
    addBuiltin(
      FIRST_BUILTIN_GROUP_ID + slotId,
      name,
      list.map((record) => toInputThumb(record, backups, sn)),
    );
  }
  addBuiltin(
    CAMERA_GROUP_ID,
    formatMessage({ id: 'mini-sources-cameras' }),
    cameras.map((camera) => toCameraThumb(camera, sn)),
  );
  addBuiltin(
    LINKED_GROUP_ID,
    formatMessage({ id: 'mini-sources-linked' }),
    selectLinkedInterfaces(interfaces, device).map((input) =>
      toInputThumb(toLinkedRecord(input, origins), backups, sn),
    ),
  );

  const crops = new Map<number, [crop: SourceCrop, parent: SourceThumb]>();
  for (const thumb of sources.values())
    for (const crop of thumb.crops ?? []) crops.set(Number(crop.cropId), [crop, thumb]);
  function findMember({ sourceId, sourceType }: SourceGroup['sourceList'][number]): SourceThumb {
    // The numbers of both enumerations agree in all kinds that a group can hold.
    const type = (sourceType as SourceType | undefined) ?? SourceType.input;
    const crop = type === SourceType.crop ? crops.get(sourceId) : undefined;
    return (
      sources.get(joinSourceKey(sourceId, type)) ?? (crop ? toCropThumb(...crop) : toLostThumb(sourceId, type, sn))
    );
  }
  function listMembers({ sourceList }: SourceGroup): SourceThumb[] {
    const members = sourceList.toSorted((a, b) => (a.zorder ?? 0) - (b.zorder ?? 0)).map(findMember);
    const byKey = new Map(members.map((thumb) => [makeSourceKey(thumb), thumb]));
    for (const [key, thumb] of byKey) sources.set(key, thumb);
    return [...byKey.values()];
  }
  return { groups: [...builtin, ...nestGroups(groups, listMembers)], sources };
}
