import type { EthernetSettings, PicturePolling } from '../types/consoleSettings';
import type { PtzSignalRecord } from '../types/peripherals';
import { createAtom } from './atom';

export const ptzSignalListState = createAtom<readonly PtzSignalRecord[]>('ptz-signal-list', []);

export const picturePollingState = createAtom<PicturePolling>('picture-polling', {
  startId: 0,
  pollingSetting: {},
  pictureList: [],
});

/** Unset until the service has announced it. */
export const consoleNetworkState = createAtom<{ ethernet: EthernetSettings } | undefined>('console-network', undefined);
