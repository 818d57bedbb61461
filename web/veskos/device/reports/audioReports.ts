import * as v from 'valibot';
import { id, listOf, onOff } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { AudioChannel, AudioMatrix } from '../../foundation/types/interfaceAudio';
import { setsInterfaces } from './changeInterfaces';
import { mergeReported } from './mergeReported';
import { changesSection } from './readReport';
import type { ReportHandlers } from './reportBus';

type ChannelEntry = Partial<AudioChannel> & { interfaceId: number };

const CROSSPOINTS = listOf({ columnHeader: v.string(), rowHeader: v.string(), mappingEnable: onOff });

/**
 * Changes one audio channel of an interface. Receiving and transmitting channels are numbered separately, so only
 * number and type together name a channel.
 */
const patchChannel =
  (key: 'channelId' | 'channelIndex') =>
  ({ interfaceId: _, ...fields }: ChannelEntry, { audio }: InterfaceRecord) => ({
    audio: audio && {
      channelInfo: audio.channelInfo.map((channel) =>
        channel[key] === fields[key] && channel.channelType === fields.channelType
          ? mergeReported(channel, fields)
          : channel,
      ),
    },
  });

/**
 * Switches one crosspoint of the audio matrix. Each column takes its sound from one row at most, so switching a
 * crosspoint on switches the others of its column off.
 */
function setCrosspoint(matrix: AudioMatrix, point: v.InferOutput<typeof CROSSPOINTS>[number]): AudioMatrix {
  const column = matrix.columnHeader.indexOf(point.columnHeader);
  const row = matrix.rowHeader.indexOf(point.rowHeader);
  if (column < 0 || row < 0) return matrix;
  const matrixData = matrix.matrixData.map((cells, at) => {
    if (at === row) return cells.with(column, point.mappingEnable);
    return point.mappingEnable && cells[column] ? cells.with(column, OnOff.off) : cells;
  });
  return { ...matrix, matrixData };
}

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
    (matrix, points) => matrix && points.reduce(setCrosspoint, matrix),
  ),
};
