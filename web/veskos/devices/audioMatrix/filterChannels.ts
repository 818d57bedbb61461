// The filters of the audio matrix, by which the operator says which of the many channels to see.
import { AudioCardType } from '../../foundation/enums/audio';
import { type ChannelCard, combineSwitches, type InterfaceGroup } from './matrixChannels';

/** The filter of one axis. It shows all channels, or those of one kind of card. */
export interface ChannelFilter {
  kind: AudioCardType | undefined;
  /** The range as it is typed, such as "Camera 1:1-2". */
  range: string;
}

export const NO_FILTER: ChannelFilter = { kind: undefined, range: '' };

/** The kinds in the order in which they are offered. */
export const FILTER_KINDS = [undefined, AudioCardType.video, AudioCardType.dante, AudioCardType.audio] as const;

const MOST_CHANNELS = 64;
const NUMBERS = /^\s*(\d*)\s*(?:-\s*(\d*)\s*)?$/;

/** Reads the name of an interface and the numbers of its first and last channel. Without a colon, all is the name. */
export function parseChannelRange(typed: string): { name: string; first: number; last: number } {
  // A Chinese keyboard types a colon of its own.
  const text = typed.replaceAll('：', ':');
  const colon = text.lastIndexOf(':');
  const [, from, to] = (colon >= 0 && NUMBERS.exec(text.slice(colon + 1))) || [];
  const name = (colon < 0 ? text : text.slice(0, colon)).trim();
  if (from && to) return { name, first: Number(from), last: Number(to) };
  const only = Number(from || to);
  return only ? { name, first: only, last: only } : { name, first: 1, last: MOST_CHANNELS };
}

/** Gives the channels that pass the filter. Cards and interfaces without any are left out. */
export function filterChannels(cards: readonly ChannelCard[], { kind, range }: ChannelFilter): readonly ChannelCard[] {
  const ofKind = kind === undefined ? cards : cards.filter(({ type }) => type === kind);
  if (!range.trim()) return ofKind;
  const { name, first, last } = parseChannelRange(range);
  const wanted = name.toLowerCase();
  const isNamed = (group: InterfaceGroup) =>
    [group.name, group.channels[0]?.interfaceName].some((own) => own?.toLowerCase().includes(wanted));
  const filterGroup = (group: InterfaceGroup) => {
    const channels = group.channels.filter(({ channelIndex }) => channelIndex + 1 >= first && channelIndex < last);
    return isNamed(group) && channels.length > 0 ? { ...group, channels, ...combineSwitches(channels) } : [];
  };
  return ofKind.flatMap((card) => {
    const interfaces = card.interfaces.flatMap(filterGroup);
    return interfaces.length > 0 ? { ...card, interfaces, ...combineSwitches(interfaces) } : [];
  });
}
