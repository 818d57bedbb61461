import { KeyStateCode } from '../../../../web/veskos/foundation/enums/deskKeys';
import type { ServiceState } from '../../state';

/** A programme of a media server that lies on a key. */
export interface CueOnKey {
  state: KeyStateCode;
  text: string;
}

/** The programmes on the keys of the service's own desk, by key. They hide whatever else lies there. */
export const listCuesOnKeys = ({
  cueKeys,
  mediaServers,
}: Pick<ServiceState, 'cueKeys' | 'mediaServers'>): ReadonlyMap<number, CueOnKey> =>
  new Map(
    cueKeys.map(({ key, serverId, programId, isPlaying }): [number, CueOnKey] => {
      const server = mediaServers.find((one) => one.serverId === serverId);
      const text = server?.programs.find((program) => program.programId === programId)?.programName ?? '';
      if (!server?.state) return [key, { state: KeyStateCode.cueFault, text }];
      return [key, { state: isPlaying ? KeyStateCode.cuePlaying : KeyStateCode.cueIdle, text }];
    }),
  );

/** Starts the programme on a key, which ends the one before. A programme that runs is ended. */
export function playCue({ cueKeys }: ServiceState, key: number): void {
  const pressed = cueKeys.find((cue) => cue.key === key);
  if (!pressed) return;
  const isStarted = !pressed.isPlaying;
  for (const cue of cueKeys) if (cue.serverId === pressed.serverId) cue.isPlaying = false;
  pressed.isPlaying = isStarted;
}
