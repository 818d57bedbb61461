// The channels of the audio matrix, sorted by the cards and interfaces under which the operator finds them.
import { listFeeds } from '../../device/audio/crosspoints';
import { DuplicateValueChecker } from '../../device/cards/DuplicateValueChecker';
import { isLinked } from '../../device/connectors/inputGroups';
import { isDanteInterface } from '../../device/connectors/interfaceState';
import { deviceManager } from '../../device/core/DeviceManager';
import type { Description } from '../../device/utils/xml/readers';
import { AudioCardType, type AudioChannelState, AudioChannelType, AudioMuteState } from '../../foundation/enums/audio';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { AudioChannel, AudioMatrix } from '../../foundation/types/interfaceAudio';

/** Rows receive what comes into the device. Columns transmit what leaves it. */
export enum AudioMatrixAxis {
  row = 0,
  col = 1,
}

export const CHANNEL_TYPES: Readonly<Record<AudioMatrixAxis, AudioChannelType>> = {
  [AudioMatrixAxis.row]: AudioChannelType.RX,
  [AudioMatrixAxis.col]: AudioChannelType.TX,
};

/** The two switches of a channel. They can also be set for all channels of an interface or a card at once. */
export interface ChannelSwitches {
  isMute: AudioMuteState;
  testAudioEnable: OnOff;
}

/** A channel in the matrix, which is one of its lines. */
export interface AudioMatrixCell extends ChannelSwitches {
  /** The header by which the device knows the channel. */
  key: string;
  /** The place of the channel in the device's list of headers. */
  index: number;
  card: { name: string; slot: number; type: AudioCardType };
  interfaceId: number;
  interfaceName: string;
  channelType: AudioChannelType;
  channelIndex: number;
  name: string;
  /** Whether sound arrives. It is missing for line inputs and transmitting channels, which cannot tell. */
  state: AudioChannelState | undefined;
}

export interface InterfaceGroup extends ChannelSwitches {
  name: string;
  channels: AudioMatrixCell[];
}

export interface ChannelCard extends ChannelSwitches {
  name: string;
  type: AudioCardType;
  interfaces: InterfaceGroup[];
}

const DEFAULT_DANTE_GROUP = 2;

/** The names that are printed on the device at connectors of these categories. */
const CARD_NAMES: Partial<Record<InterfaceCategory, string>> = {
  [InterfaceCategory.MVR]: 'MVR',
  [InterfaceCategory.AUX]: 'AUX',
};

/** The fields of an interface that name its channels. None of them changes with its signal. */
export type ChannelSource = Pick<
  InterfaceRecord,
  'interfaceId' | 'interfaceIdObj' | 'general' | 'auxiliaryInfo' | 'linkInfo' | 'audio'
>;

type Interfaces = ReadonlyMap<number, ChannelSource>;

interface HeaderQuestion {
  headerStr: string;
  /** The place of the header in the list of headers. */
  index: number;
  interfaces: Interfaces;
  headerType: AudioMatrixAxis;
}

/** Gives false for a header without a usable channel, and null when the device's interfaces do not have the channel. */
export function parseAudioMatrixHeader({
  headerStr,
  index,
  interfaces,
  headerType,
}: HeaderQuestion): AudioMatrixCell | false | null {
  const [slot = 0, , channelIndex = 0, interfaceId = 0, isValid] = headerStr.split(',').map(Number);
  if (!isValid) return false;
  const info = interfaces.get(interfaceId);
  const channel = info && findChannel(info, headerType, channelIndex);
  if (!info || !channel) return null;

  const type = getCardType(info);
  const origin = getAudioChannelLabels({ info, headerType, ch: channelIndex });
  const { isMute, testAudioEnable, state, channelType, channelLabel } = channel;
  return {
    key: headerStr,
    index,
    interfaceId,
    channelType,
    channelIndex,
    isMute,
    testAudioEnable,
    card: { name: nameCard(info, type, headerType), slot, type },
    interfaceName: origin.interName || info.general.name || '--',
    name: origin.channelName || channelLabel || '--',
    state: type !== AudioCardType.audio && headerType === AudioMatrixAxis.row ? state : undefined,
  };
}

const findChannel = (
  { audio }: Pick<InterfaceRecord, 'audio'>,
  axis: AudioMatrixAxis,
  index: number,
): AudioChannel | undefined =>
  audio?.channelInfo.find(
    ({ channelType, channelIndex }) => channelType === CHANNEL_TYPES[axis] && channelIndex === index,
  );

function getCardType(info: ChannelSource): AudioCardType {
  if (isDanteInterface(info)) return AudioCardType.dante;
  const isAudio = info.auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Audio;
  return isAudio ? AudioCardType.audio : AudioCardType.video;
}

function nameCard(info: ChannelSource, type: AudioCardType, axis: AudioMatrixAxis): string {
  if (type === AudioCardType.dante) return 'DANTE';
  if (type === AudioCardType.audio) return 'AUDIO';
  const direction = axis === AudioMatrixAxis.row ? 'IN' : 'OUT';
  return CARD_NAMES[info.auxiliaryInfo.connectorInfo.interfaceType] ?? direction;
}

/**
 * Gives the names that channels have on the device into which their interface is plugged, for an interface that is
 * shared.
 */
export function getAudioChannelLabels({
  info,
  headerType,
  ch,
}: {
  info: ChannelSource;
  headerType: AudioMatrixAxis;
  ch: number;
}) {
  const { identify, sourceId } = (isLinked(info) && info.linkInfo.sourceInfo) || {};
  const list = identify && deviceManager.getDeviceStoreByKeyOfMAC(identify, DeviceStoreKey.interfaceList);
  const origin = list ? list.find(({ interfaceId }) => interfaceId === sourceId) : undefined;
  return {
    interName: origin?.general.name,
    channelName: origin && findChannel(origin, headerType, ch)?.channelLabel,
  };
}

export interface HeaderTraits {
  /** The number of Dante channels that make one group. */
  danteGroupNum?: number;
  /** Whether the device has its connectors on cards that can be exchanged. Others have no cards to tell apart. */
  isPluginCardDevice: boolean;
  /** The first slot for output cards, which are counted from there. */
  outSlotStart: number;
}

/**
 * Finds the slot from which output cards are counted. It may be empty. A device that does not describe its slots has
 * its first output there.
 */
export function findFirstOutputSlot(
  description: Description,
  interfaces: readonly Pick<ChannelSource, 'interfaceIdObj' | 'auxiliaryInfo'>[],
): number {
  const { Output } = InterfaceCategory;
  const described = description?.slot()?.brief() ?? [];
  const slots = described.flatMap(({ index, slotType }) => (slotType === Output ? index : []));
  const used = interfaces.flatMap(({ interfaceIdObj, auxiliaryInfo }) =>
    auxiliaryInfo.connectorInfo.interfaceType === Output ? interfaceIdObj.slotId : [],
  );
  const known = slots.length > 0 ? slots : used;
  return known.length > 0 ? Math.min(...known) : 0;
}

/** Builds the lines of one axis. `inValids` are the places of those that the device has marked as useless. */
export function genHeaderData(
  headers: readonly string[],
  interfaces: Interfaces,
  axis: AudioMatrixAxis,
  traits: HeaderTraits,
) {
  const inValids: number[] = [];
  const channels: AudioMatrixCell[] = [];
  for (const [index, headerStr] of headers.entries()) {
    const cell = parseAudioMatrixHeader({ headerStr, index, interfaces, headerType: axis });
    if (cell) channels.push(cell);
    else if (cell === false) inValids.push(index);
    else logger.error('接口信息没有匹配到key:', headerStr, ', headerType:', axis);
  }
  return { cards: groupAudioChannelsByCard({ channels, ...traits }), inValids };
}

interface Channels extends HeaderTraits {
  channels: readonly AudioMatrixCell[];
}

/** Puts channels in the order of their headers under their cards and interfaces. */
export function groupAudioChannelsByCard({
  channels,
  danteGroupNum = DEFAULT_DANTE_GROUP,
  isPluginCardDevice,
  outSlotStart,
}: Channels): ChannelCard[] {
  const names = new DuplicateValueChecker(
    channels,
    ({ card }) => card.name,
    ({ card }) => card.slot,
  );
  const cards = new Map<string, Omit<ChannelCard, keyof ChannelSwitches>>();
  const nameOf = (channel: AudioMatrixCell) => {
    const { name, slot } = channel.card;
    if (!isPluginCardDevice || !names.duplicateCheck(channel)) return name;
    const isOutput = channel.channelType === AudioChannelType.TX && slot >= outSlotStart;
    return `${name} ${slot - (isOutput ? outSlotStart : 0) + 1}`;
  };

  for (const channel of channels) {
    const { slot, type } = channel.card;
    const isDante = type === AudioCardType.dante;
    const key = isPluginCardDevice ? `${slot}-${type}` : String(type);
    const card = cards.get(key);
    if (!card) {
      const name = isDante ? nameDanteGroup(0, danteGroupNum) : channel.interfaceName;
      cards.set(key, { name: nameOf(channel), type, interfaces: [toGroup(name, [channel])] });
      continue;
    }
    const place = card.interfaces.findLastIndex(({ channels: [first] }) => first?.interfaceId === channel.interfaceId);
    const group = card.interfaces[place];
    if (!group) card.interfaces.push(toGroup(channel.interfaceName, [channel]));
    else if (isDante && group.channels.length === danteGroupNum) {
      card.interfaces.push(toGroup(nameDanteGroup((place + 1) * danteGroupNum, danteGroupNum), [channel]));
    } else group.channels.push(channel);
  }
  return [...cards.values()].map((card) => {
    const interfaces = card.interfaces.map(({ name, channels: own }) => toGroup(name, own));
    return { ...card, interfaces, ...combineSwitches(interfaces) };
  });
}

const nameDanteGroup = (before: number, size: number) => `Dante(${before + 1}-${before + size})`;

const toGroup = (name: string, channels: AudioMatrixCell[]): InterfaceGroup => ({
  name,
  channels,
  ...combineSwitches(channels),
});

/** Gives the switches of a group. One is on when it is on for all that belongs to the group. */
export const combineSwitches = (parts: readonly ChannelSwitches[]): ChannelSwitches => ({
  isMute: parts.every(({ isMute }) => isMute === AudioMuteState.mute) ? AudioMuteState.mute : AudioMuteState.normal,
  testAudioEnable: parts.every(({ testAudioEnable }) => testAudioEnable === OnOff.on) ? OnOff.on : OnOff.off,
});

/** Calls back for each column that a row feeds. */
export function matchCheckedRelation(
  matrix: AudioMatrix,
  interfaces: readonly ChannelSource[],
  callback: (column: AudioMatrixCell, row: AudioMatrixCell) => void,
): void {
  const byId = new Map(interfaces.map((record) => [record.interfaceId, record]));
  const parse = (headerType: AudioMatrixAxis, headers: readonly string[], index: number) =>
    parseAudioMatrixHeader({ headerStr: headers[index] ?? '', index, interfaces: byId, headerType });
  for (const [columnIndex, rowIndex] of listFeeds(matrix).entries()) {
    if (rowIndex < 0) continue;
    const column = parse(AudioMatrixAxis.col, matrix.columnHeader, columnIndex);
    const row = parse(AudioMatrixAxis.row, matrix.rowHeader, rowIndex);
    if (column && row) callback(column, row);
  }
}
