/*
 * Turns reports about the sound of a device into changes of its stored sections. All handlers but
 * the one for crosspoints are made by setsInterfaces, which finds the interface by `interfaceId`
 * and merges the patch returned here into its record. Crosspoints have a section of their own and
 * are applied by updateMatrixData. Patches for single settings depend on audio that is already
 * stored: without it they come out as undefined.
 */
import * as v from 'valibot';
import { id, listOf, onOff } from '../../api/contract/fields';
import { AudioChannelState } from '../../foundation/enums/audio';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { AudioChannel, InterfaceAudio } from '../../foundation/types/interfaceAudio';
import { updateMatrixData } from '../audio/crosspoints';
import { setsInterfaces } from './changeInterfaces';
import { mergeReported, type Patch } from './mergeReported';
import { changesSection, wholeRecord } from './readReport';
import type { ReportHandlers } from './reportBus';

const CROSSPOINTS = listOf({ columnHeader: v.string(), rowHeader: v.string(), mappingEnable: onOff });

/**
 * Changes one audio channel of an interface. Receiving and transmitting channels are numbered separately, so only
 * number and type together name a channel.
 */
const patchChannel =
  (key: 'channelId' | 'channelIndex') =>
  ({ interfaceId: _, ...fields }: Partial<AudioChannel> & { interfaceId: number }, { audio }: InterfaceRecord) => ({
    audio: audio && {
      channelInfo: audio.channelInfo.map((channel) =>
        channel[key] === fields[key] && channel.channelType === fields.channelType
          ? mergeReported(channel, fields)
          : channel,
      ),
    },
  });

/** The status of a channel, whose other end may be on another device. It takes all three fields to name it. */
const CHANNEL_STATUS = v.object({
  channelIndex: id,
  channelType: id,
  channelId: id,
  channelLabel: v.optional(v.string()),
  channelStatus: v.optional(v.enum(AudioChannelState)),
});

/**
 * Derived from the schema, so the check and the type that withStatus works with cannot drift
 * apart.
 */
type ChannelStatus = v.InferOutput<typeof CHANNEL_STATUS>;

/**
 * Walks the stored channels rather than the reported ones, so their order and number stay the same
 * and an entry that matches no stored channel has no effect.
 */
const withStatus = (channels: readonly AudioChannel[], reported: readonly ChannelStatus[]) =>
  channels.map((channel) => {
    // If two entries name the same channel, the first one counts.
    const status = reported.find(
      ({ channelIndex, channelType, channelId }) =>
        channelIndex === channel.channelIndex && channelType === channel.channelType && channelId === channel.channelId,
    );
    // The report calls the field `channelStatus` but the channel stores it as `state`, so the
    // entry cannot be merged as it is.
    return status
      ? mergeReported(channel, { channelLabel: status.channelLabel, state: status.channelStatus })
      : channel;
  });

/** Takes in a report about the sound of an interface: its source, some channels, or all of it. */
function mergeAudioReport(
  old: InterfaceAudio | undefined,
  { sourceId, channelInfo, audio }: { sourceId?: number; channelInfo?: ChannelStatus[]; audio?: Patch<InterfaceAudio> },
): Patch<InterfaceAudio> | undefined {
  // Compared with undefined so that a source of 0 would count too. A source takes precedence: {
  // sourceId: 0, channelInfo: [...] } gives { sourceId: 0 }, and the channels are not looked at.
  if (sourceId !== undefined) return old && { sourceId };
  // Only a whole `audio` gives a patch for an interface that has no audio stored yet.
  return channelInfo ? old && { channelInfo: withStatus(old.channelInfo, channelInfo) } : audio;
}

/**
 * Mute and test reports find their channel by `channelIndex`, label reports by `channelId`.
 */
export const audioReportHandlers: ReportHandlers = {
  [Tag.interfaceAudioEnableTag]: setsInterfaces(
    v.object({ interfaceId: id, audio: v.object({ audioEnable: onOff }) }),
    ({ audio }, old) => ({ audio: old.audio && { enable: audio.audioEnable } }),
  ),
  [Tag.audioChannelSwitchTag]: setsInterfaces(
    v.object({
      interfaceId: id,
      channelIndex: id,
      channelType: id,
      isMute: v.optional(id),
      testAudioEnable: v.optional(id),
    }),
    patchChannel('channelIndex'),
  ),
  [Tag.danteChannelLabelTag]: setsInterfaces(
    v.object({ interfaceId: id, channelId: id, channelType: id, channelLabel: v.string() }),
    patchChannel('channelId'),
  ),
  [Tag.audioMatrixTag]: changesSection(
    Key.audioMatrixData,
    CROSSPOINTS,
    (matrix, points) => matrix && updateMatrixData(matrix, points),
  ),
  [Tag.audioSourceInfoTag]: setsInterfaces(
    v.object({
      interfaceId: id,
      sourceId: v.optional(id),
      channelInfo: v.optional(v.array(CHANNEL_STATUS)),
      audio: v.optional(wholeRecord<Patch<InterfaceAudio>>({})),
    }),
    (report, { audio }) => ({ audio: mergeAudioReport(audio, report) }),
  ),
};
