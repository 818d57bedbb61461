import type { MediaServerType } from '../../../web/veskos/foundation/enums/peripherals';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { MediaServerDetail } from '../../../web/veskos/foundation/types/peripherals';

/** Makes a media server with these programmes. An empty name stands for a programme without content. */
export const createMediaServer = (
  serverId: number,
  name: string,
  type: MediaServerType,
  programNames: string[],
): MediaServerDetail => ({
  serverId,
  name,
  ip: `192.168.0.${40 + serverId}`,
  state: OnOff.on,
  type,
  version: 'V2.1.0',
  programs: programNames.map((programName, programIndex) => ({
    programId: programIndex + 1,
    programName: programName || `Program ${programIndex + 1}`,
    programIndex,
    isEmpty: programName !== '',
  })),
});
