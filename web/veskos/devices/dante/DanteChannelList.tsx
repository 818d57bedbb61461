import { useMemo } from 'react';
import { StateMark } from '../../../kit/controls/smallControls';
import { KitInput } from '../../../kit/controls/textInputs';
import { useTypedText } from '../../../kit/controls/useTypedText';
import { renameDanteChannel } from '../../api/stores/danteChannelLabel';
import { deviceManager } from '../../device/core/DeviceManager';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { AudioChannelState, AudioChannelType } from '../../foundation/enums/audio';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { AudioChannel } from '../../foundation/types/interfaceAudio';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { type AudioMatrixCell, matchCheckedRelation } from '../audioMatrix/matrixChannels';
import { useAudioMatrix } from '../audioMatrix/useAudioMatrix';

const MOST_CHARACTERS = 32;

interface ChannelListProps {
  sn: string;
  port: InterfaceRecord;
}

/** The list of the channels that arrive over the network. */
export const ReceivedChannels = ({ sn, port }: ChannelListProps) => (
  <DanteChannelList sn={sn} port={port} type={AudioChannelType.RX} />
);

/** The list of the channels that leave over the network, each with the channel of the device that feeds it. */
export function TransmittedChannels({ sn, port }: ChannelListProps) {
  const formatMessage = useFormatMessage();
  const { matrix, hasFailed, retry } = useAudioMatrix(sn);
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const { interfaceId } = port;
  const feeds = useMemo(() => {
    const found = new Map<number, AudioMatrixCell>();
    if (matrix) {
      matchCheckedRelation(matrix, interfaces ?? [], (column, row) => {
        if (column.interfaceId === interfaceId) found.set(column.channelIndex, row);
      });
    }
    return found;
  }, [matrix, interfaces, interfaceId]);
  // The list waits for the feeds, since a feed that is not known yet would look like none.
  return (
    <>
      {hasFailed && <RetryAlert title={formatMessage({ id: 'audio-matrix-unread' })} onRetry={retry} />}
      <DanteChannelList sn={sn} port={port} type={AudioChannelType.TX} feeds={matrix && feeds} />
    </>
  );
}

interface DanteChannelListProps extends ChannelListProps {
  type: AudioChannelType;
  feeds?: ReadonlyMap<number, AudioMatrixCell>;
}

function DanteChannelList({ sn, port: { interfaceId, audio }, type, feeds }: DanteChannelListProps) {
  const channels = audio?.channelInfo.filter(({ channelType }) => channelType === type) ?? [];
  return (
    <ol className="dante-channels" data-type={AudioChannelType[type]}>
      {channels.map((channel) => (
        <ChannelRow
          key={channel.channelId}
          sn={sn}
          interfaceId={interfaceId}
          channel={channel}
          feed={feeds && { from: feeds.get(channel.channelIndex) }}
        />
      ))}
    </ol>
  );
}

/** Gives the channels of one type, in the form in which they are renamed. Both types use the same ids. */
const listOf = (sn: string, interfaceId: number, type: AudioChannelType) => ({
  get: () =>
    readDeviceInterfaceList(sn)
      .find((record) => record.interfaceId === interfaceId)
      ?.audio?.channelInfo.filter(({ channelType }) => channelType === type) ?? [],
  set(channels: readonly AudioChannel[]): void {
    const labelOf = (channel: AudioChannel) =>
      channel.channelType === type ? channels.find(({ channelId }) => channelId === channel.channelId) : undefined;
    deviceManager.changeDeviceSection(sn, DeviceStoreKey.interfaceList, (list) =>
      list?.map((record) =>
        record.interfaceId === interfaceId && record.audio
          ? {
              ...record,
              audio: {
                ...record.audio,
                channelInfo: record.audio.channelInfo.map((channel) => labelOf(channel) ?? channel),
              },
            }
          : record,
      ),
    );
  },
});

const nameChannel = (channelIndex: number) => `Ch ${channelIndex + 1}`;

interface AudioChannelRowProps {
  channelIndex: number;
  state: AudioChannelState;
  showState: boolean;
}

/** The number of a channel, with a mark that says whether anything feeds it. */
function AudioChannelRow({ channelIndex, state, showState }: AudioChannelRowProps) {
  const name = nameChannel(channelIndex);
  if (!showState) return <span>{name}</span>;
  return <StateMark tone={state === AudioChannelState.online ? 'good' : 'quiet'}>{name}</StateMark>;
}

interface ChannelRowProps {
  sn: string;
  interfaceId: number;
  channel: AudioChannel;
  /** The feed of a transmitting channel, once it is known. */
  feed: { from: AudioMatrixCell | undefined } | undefined;
}

/**
 * A channel with the field for its label. Leaving the field saves the label. Escape, an empty field and a refusal bring
 * the old one back.
 */
function ChannelRow({ sn, interfaceId, channel, feed }: ChannelRowProps) {
  const formatMessage = useFormatMessage();
  const { channelId, channelIndex, channelType, channelLabel } = channel;
  const obstacle = useDeviceObstacle(sn);
  const { field, isWaiting } = useTypedText({
    value: channelLabel,
    isDisabled: obstacle !== undefined,
    async take(label) {
      if (label) await renameDanteChannel({ sn, interfaceId }, listOf(sn, interfaceId, channelType), channelId, label);
      return undefined;
    },
  });

  const name = nameChannel(channelIndex);
  const state = feed?.from ? AudioChannelState.online : AudioChannelState.offline;
  const source = feed?.from && `${feed.from.interfaceName} · ${nameChannel(feed.from.channelIndex)}`;
  return (
    <li data-channel={channelIndex + 1} aria-busy={isWaiting}>
      <AudioChannelRow channelIndex={channelIndex} state={state} showState={feed !== undefined} />
      <KitInput
        {...field}
        size="small"
        aria-label={name}
        maxLength={MOST_CHARACTERS}
        readOnly={isWaiting}
        title={obstacle && formatMessage({ id: obstacle })}
      />
      {source && (
        <small className="quiet ellipsis" title={source}>
          {formatMessage({ id: 'audio-channel-connect-to' })} {source}
        </small>
      )}
    </li>
  );
}
