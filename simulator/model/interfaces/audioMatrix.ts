/*
 * Turns the sound channels of the interfaces into a routing grid, with TX channels as columns and
 * RX channels as rows. Each channel becomes a comma-joined header string, and these strings also
 * serve as the keys and values by which stored routes are matched.
 */
import { AudioChannelType } from '../../../web/veskos/foundation/enums/audio';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { AudioMatrix } from '../../../web/veskos/foundation/types/interfaceAudio';
import type { InterfaceSections } from './sections';

/**
 * Channel 1 of interface 5, on slot 2 and connector 0, gives "2,0,1,5,1"; the last digit turns 0
 * when the channel is listed as dead.
 */
export function listChannelHeaders(
  interfaces: InterfaceRecord[],
  type: AudioChannelType,
  deadChannels: InterfaceSections['deadChannels'] = [],
): string[] {
  const isValid = (interfaceId: number, channelIndex: number) =>
    deadChannels.every((dead) => dead.interfaceId !== interfaceId || dead.channelIndex !== channelIndex);
  return interfaces.flatMap(({ interfaceId, interfaceIdObj: { slotId, connectorId }, audio }) =>
    (audio?.channelInfo ?? [])
      .filter(({ channelType }) => channelType === type)
      .map(({ channelIndex }) =>
        [slotId, connectorId, channelIndex, interfaceId, Number(isValid(interfaceId, channelIndex))].join(),
      ),
  );
}

/** The audio matrix, worked out from the interfaces, so that it follows when cards come and go. */
export function toAudioMatrix({ interfaceList, audioRoutes, deadChannels }: InterfaceSections): AudioMatrix {
  const columnHeader = listChannelHeaders(interfaceList, AudioChannelType.TX, deadChannels);
  const rowHeader = listChannelHeaders(interfaceList, AudioChannelType.RX, deadChannels);
  // A column without a route yields undefined, which equals no row, so its cells are all off.
  const feeders = columnHeader.map((column) => audioRoutes[column]);
  const matrixData = rowHeader.map((row) => feeders.map((feeder) => (feeder === row ? OnOff.on : OnOff.off)));
  return { columnHeader, rowHeader, matrixData };
}
