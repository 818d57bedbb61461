import type { AUDIO_ENDPOINTS } from '../../../web/veskos/api/contract/interfaces/audio';
import { AudioChannelType } from '../../../web/veskos/foundation/enums/audio';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { listChannelHeaders, toAudioMatrix } from './audioMatrix';
import { getInterface, getSettings } from './lookups';
import { reportInterfaces } from './reportInterfaces';

export const audioHandlers: Handlers<typeof AUDIO_ENDPOINTS> = {
  'GET audio/matrix-detail': ({ device }) => toAudioMatrix(device),

  'POST audio/matrix-mapping'({ device, body, report }) {
    const { interfaceList, audioRoutes } = device;
    const columns = listChannelHeaders(interfaceList, AudioChannelType.TX);
    const rows = listChannelHeaders(interfaceList, AudioChannelType.RX);
    for (const { columnHeader, rowHeader, mappingEnable } of body) {
      if (!columns.includes(columnHeader) || !rows.includes(rowHeader)) refuse('no such crosspoint');
      if (mappingEnable) audioRoutes[columnHeader] = rowHeader;
      else if (audioRoutes[columnHeader] === rowHeader) delete audioRoutes[columnHeader];
    }
    report(device, DeviceReportTag.audioMatrixTag, body);
  },

  'POST audio/matrix-base'({ device, body, report }) {
    for (const { interfaceId, channelIndex, channelType, isMute, testAudioEnable } of body) {
      const channel = getSettings(getInterface(device, interfaceId), 'audio').channelInfo.find(
        (each) => each.channelIndex === channelIndex && each.channelType === channelType,
      );
      Object.assign(channel ?? refuse(`no channel ${channelIndex}`), { isMute, testAudioEnable });
    }
    report(device, DeviceReportTag.audioChannelSwitchTag, body);
  },

  'POST interface/audio-source'(step) {
    const { device, report } = step;
    const { interfaceId, audio: given } = step.body;
    const audio = getSettings(getInterface(device, interfaceId), 'audio');
    audio.sourceId = getInterface(device, given.source ?? audio.sourceId).interfaceId;
    audio.enable = given.audioEnable ?? audio.enable;
    report(device, DeviceReportTag.interfaceAudioEnableTag, [{ interfaceId, audio: { audioEnable: audio.enable } }]);
    if (given.source !== undefined) reportInterfaces(step, device);
  },
};
