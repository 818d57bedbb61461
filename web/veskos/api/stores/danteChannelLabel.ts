import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { AudioChannel } from '../../foundation/types/interfaceAudio';
import { changeOrTell } from '../changes/changeOrTell';
import { postNodeDanteChannel } from '../endpoints/nodeCards';

/**
 * The page's list of audio channels, either inputs or outputs. It is read again after the reply, since other channels
 * may have been renamed by then.
 */
interface ChannelList<Channel> {
  get(): readonly Channel[];
  set(channels: readonly Channel[]): void;
}

/** Renames a channel of an audio interface. Gives false when the old label stays, which the cell must show again. */
export async function renameDanteChannel<Channel extends AudioChannel>(
  { sn, interfaceId }: { sn: string; interfaceId: number },
  list: ChannelList<Channel>,
  channelId: number,
  channelLabel: string,
): Promise<boolean> {
  const isMeant = (channel: Channel) => channel.channelId === channelId;
  const channel = list.get().find(isMeant);
  if (!channel) return false;

  const { channelIndex, channelType } = channel;
  const seq = tagSequence.next(DeviceReportTag.danteChannelLabelTag);
  const body = [{ interfaceId, channelId, channelIndex, channelType, channelLabel }];
  const isTaken = await changeOrTell(sn, () => postNodeDanteChannel(body, { sn, seq }));
  if (isTaken) list.set(list.get().map((old) => (isMeant(old) ? { ...old, channelLabel } : old)));
  return isTaken;
}
