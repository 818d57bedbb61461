import { putVideoStationKeyAction } from '../../api/endpoints/stationRequests';
import { KeyActionState } from '../../foundation/enums/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';

/** One after the other: if a release overtook its press, the service would take the key as held. */
let queue: Promise<unknown> = Promise.resolve();

function send(key: number, state: KeyActionState): Promise<unknown> {
  queue = queue.then(() => putVideoStationKeyAction([{ key, state }]));
  return queue;
}

export const pressDeskKey = ({ key }: KeyButton) => void send(key, KeyActionState.down);
export const releaseDeskKey = ({ key }: KeyButton) => void send(key, KeyActionState.up);
