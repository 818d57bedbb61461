// The operator's changes of the audio matrix. They are drawn at once, and taken back when the device refuses.
import { setAudioMatrixBase, setAudioMatrixMapping } from '../../api/endpoints/audioMatrix';
import { ownedBy } from '../../api/stores/owners';
import { updateMatrixData } from '../../device/audio/crosspoints';
import { deviceManager } from '../../device/core/DeviceManager';
import { changeInterfaces } from '../../device/reports/changeInterfaces';
import { changeEach } from '../../device/reports/listChanges';
import { valueSetting } from '../../device/settings/valueSetting';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { AudioChannel, AudioMatrix } from '../../foundation/types/interfaceAudio';
import type { AudioMatrixCell, ChannelSwitches } from './matrixChannels';

const readMatrix = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.audioMatrixData);

/** Gives the row that feeds a column, or an empty text. */
function readFeed(matrix: AudioMatrix, columnHeader: string): string {
  const column = matrix.columnHeader.indexOf(columnHeader);
  return matrix.rowHeader[matrix.matrixData.findIndex((cells) => cells[column] === OnOff.on)] ?? '';
}

/**
 * The rows that the page has shown on each column. A column is silenced by naming its row, and the device may still have
 * any of these: a request can be late or lost. It refuses to hear of a row that is gone.
 */
const shownFeeds = ownedBy('device', new Map<string, ReadonlySet<string>>());
const toKey = ({ sn, id }: DeviceKey<string>) => `${sn} ${id}`;

/** Gives columns another feed, or none. */
const changeFeeds = valueSetting<string, string>({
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
      const points = edits.flatMap((edit) => {
        if (edit.sn !== sn) return [];
        const { id: columnHeader, value } = edit;
        const old = readFeed(matrix, columnHeader);
        shownFeeds.set(toKey(edit), new Set([...(shownFeeds.get(toKey(edit)) ?? []), old, value]));
        return { columnHeader, rowHeader: value || old, mappingEnable: value ? OnOff.on : OnOff.off };
      });
      deviceManager.changeDeviceSection(
        sn,
        DeviceStoreKey.audioMatrixData,
        (newest) => newest && updateMatrixData(newest, points),
      );
    }
  },
  send: (edits, device) =>
    setAudioMatrixMapping(
      edits.flatMap((edit) => {
        const mappingEnable = edit.value ? OnOff.on : OnOff.off;
        const shown = shownFeeds.get(toKey(edit));
        const rows = edit.value
          ? [edit.value]
          : (readMatrix(edit.sn)?.rowHeader.filter((row) => shown?.has(row)) ?? []);
        return rows.map((rowHeader) => ({ columnHeader: edit.id, rowHeader, mappingEnable }));
      }),
      device,
    ),
});

/** Connects a row to a column, in place of what fed that before, or separates the two. */
export const toggleCrosspoint = (sn: string, rowHeader: string, columnHeader: string) => {
  const matrix = readMatrix(sn);
  const feed = matrix && readFeed(matrix, columnHeader) === rowHeader ? '' : rowHeader;
  return changeFeeds([{ sn, id: columnHeader }], () => feed);
};

/** Separates all rows and columns. On a refusal they are connected again as before. */
export async function handleClearAll(sn: string) {
  const matrix = readMatrix(sn);
  const columns = matrix?.columnHeader.filter((id) => readFeed(matrix, id)) ?? [];
  return columns.length > 0
    ? changeFeeds(
        columns.map((id) => ({ sn, id })),
        () => '',
      )
    : undefined;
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
  changeInterfaces(sn, (list) =>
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
