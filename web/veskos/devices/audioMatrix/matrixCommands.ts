// The operator's changes of the audio matrix. They are drawn at once, and taken back when the device refuses.
import { setAudioMatrixBase, setAudioMatrixMapping } from '../../api/endpoints/audioMatrix';
import { type Crosspoint, listFeeds, updateMatrixData } from '../../device/audio/crosspoints';
import { deviceManager } from '../../device/core/DeviceManager';
import { changeInterfaces } from '../../device/reports/changeInterfaces';
import { changeEach } from '../../device/reports/listChanges';
import { valueSetting } from '../../device/settings/valueSetting';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { AudioChannel, AudioMatrix } from '../../foundation/types/interfaceAudio';
import type { AudioMatrixCell, ChannelSwitches } from './matrixChannels';

const readMatrix = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.audioMatrixData);

/** The row that feeds a column. It may also say which row has just stopped doing so. */
type Feed = Omit<Crosspoint, 'columnHeader'>;

const NO_FEED: Feed = { rowHeader: '', mappingEnable: OnOff.off };

function readFeed(matrix: AudioMatrix, columnHeader: string): Feed {
  const column = matrix.columnHeader.indexOf(columnHeader);
  const row = matrix.matrixData.findIndex((cells) => cells[column] === OnOff.on);
  return row < 0 ? NO_FEED : { rowHeader: matrix.rowHeader[row] ?? '', mappingEnable: OnOff.on };
}

/** Gives columns another feed, or none. */
const changeFeeds = valueSetting<Feed, string>({
  source: DeviceStoreKey.audioMatrixData,
  tag: DeviceReportTag.audioMatrixTag,
  read({ sn, id }) {
    const matrix = readMatrix(sn);
    return matrix && readFeed(matrix, id);
  },
  draw(edits) {
    for (const sn of new Set(edits.map((edit) => edit.sn))) {
      const matrix = readMatrix(sn);
      if (!matrix) continue;
      const points = edits
        .filter((edit) => edit.sn === sn)
        .map(({ id, value }) => ({
          columnHeader: id,
          rowHeader: (value.mappingEnable ? value : readFeed(matrix, id)).rowHeader,
          mappingEnable: value.mappingEnable,
        }));
      deviceManager.changeDeviceSection(
        sn,
        DeviceStoreKey.audioMatrixData,
        (newest) => newest && updateMatrixData(newest, points),
      );
    }
  },
  send: (edits, device) =>
    setAudioMatrixMapping(
      edits.map(({ id, value }) => ({ columnHeader: id, ...value })),
      device,
    ),
});

/** Connects a row to a column, in place of what fed that before, or separates the two. */
export const toggleCrosspoint = (sn: string, rowHeader: string, columnHeader: string) => {
  const matrix = readMatrix(sn);
  const isConnected = matrix !== undefined && readFeed(matrix, columnHeader).rowHeader === rowHeader;
  const value = { rowHeader, mappingEnable: isConnected ? OnOff.off : OnOff.on };
  return changeFeeds([{ sn, id: columnHeader }], () => value);
};

/** Separates all rows and columns. On a refusal they are connected again as before. */
export async function handleClearAll(sn: string) {
  const matrix = readMatrix(sn);
  if (!matrix) return undefined;
  const columns = listFeeds(matrix).flatMap((row, column) => {
    const id = matrix.columnHeader[column];
    return matrix.rowHeader[row] && id ? { sn, id } : [];
  });
  return columns.length > 0 ? changeFeeds(columns, (now) => ({ ...now, mappingEnable: OnOff.off })) : undefined;
}

type ChannelAddress = Pick<AudioChannel, 'channelIndex' | 'channelType'> & { interfaceId: number };
export type ChannelChange = ChannelAddress & ChannelSwitches;

const toId = ({ interfaceId, channelIndex, channelType }: ChannelAddress) =>
  [interfaceId, channelIndex, channelType].join();

function fromId(id: string): ChannelAddress {
  const [interfaceId = 0, channelIndex = 0, channelType = 0] = id.split(',').map(Number);
  return { interfaceId, channelIndex, channelType };
}

/** Writes what is muted and what sounds a test tone into the page's list of interfaces. */
export function modifyInterfaceAudioFields(sn: string, changes: readonly ChannelChange[]): void {
  const byId = new Map(changes.map((change) => [toId(change), change]));
  changeInterfaces(sn, changes, (list) =>
    changeEach(list, (record) => {
      const { interfaceId, audio } = record;
      if (!audio || !changes.some((change) => change.interfaceId === interfaceId)) return record;
      const channelInfo = changeEach(audio.channelInfo, (channel) => {
        const change = byId.get(toId({ ...channel, interfaceId }));
        return change ? { ...channel, isMute: change.isMute, testAudioEnable: change.testAudioEnable } : channel;
      });
      return { ...record, audio: { ...audio, channelInfo: [...channelInfo] } };
    }),
  );
}

/** Mutes channels, or has them sound a test tone. */
const changeChannels = valueSetting<ChannelSwitches, string>({
  source: DeviceStoreKey.interfaceList,
  tag: DeviceReportTag.audioChannelSwitchTag,
  read({ sn, id }) {
    const { interfaceId, channelIndex, channelType } = fromId(id);
    const channel = readDeviceInterfaceList(sn)
      .find((record) => record.interfaceId === interfaceId)
      ?.audio?.channelInfo.find((one) => one.channelIndex === channelIndex && one.channelType === channelType);
    return channel && { isMute: channel.isMute, testAudioEnable: channel.testAudioEnable };
  },
  draw(edits) {
    for (const sn of new Set(edits.map((edit) => edit.sn))) {
      modifyInterfaceAudioFields(
        sn,
        edits.filter((edit) => edit.sn === sn).map(({ id, value }) => ({ ...fromId(id), ...value })),
      );
    }
  },
  send: (edits, device) =>
    setAudioMatrixBase(
      edits.map(({ id, value }) => ({ ...fromId(id), ...value })),
      device,
    ),
});

export const switchChannels = (sn: string, channels: readonly AudioMatrixCell[], change: Partial<ChannelSwitches>) =>
  changeChannels(
    channels.map((channel) => ({ sn, id: toId(channel) })),
    (now) => ({ ...now, ...change }),
  );
