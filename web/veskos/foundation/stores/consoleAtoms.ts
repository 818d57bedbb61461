import { PowerMode } from '../enums/device';
import { KvmRoamingState } from '../enums/peripherals';
import type { EthernetSettings, PicturePolling, SmartFile } from '../types/consoleSettings';
import type { PtzSignalRecord } from '../types/peripherals';
import { createAtom } from './atom';

export const ptzSignalListState = createAtom<readonly PtzSignalRecord[]>('ptz-signal-list', []);

export const picturePollingState = createAtom<PicturePolling>('picture-polling', {
  startId: 0,
  pollingSetting: {},
  pictureList: [],
});

/** The desk key that was pressed last, among the keys for which the console's settings turn to another tab. */
export const pageJumpCommand = createAtom<{ command: number } | undefined>('page-jump-command', undefined);

/** The ways to switch the console off. */
export type ConsolePower = PowerMode.restart | PowerMode.softShowdown;

/** The state of the dialog that asks before the console restarts or shuts down. */
export const powerDialogState = createAtom<{ visible: boolean; mode: ConsolePower }>('power-dialog', {
  visible: false,
  mode: PowerMode.restart,
});

/** The settings of the console's network. They are unset until the service has reported them. */
export const consoleNetworkState = createAtom<{ ethernet: EthernetSettings } | undefined>('console-network', undefined);

/** Whether the mouse roams among the computers that the console works. */
export const kvmRoamingState = createAtom('kvm-roaming', KvmRoamingState.DEFAULT);

/** The documents that the console can show, and the import of new ones. */
export const fileListState = createAtom<{
  fileList: readonly SmartFile[];
  uploadPercent: number;
  /** The paths of the files that are still to be imported. */
  waitingFiles: readonly string[];
  /** Whether this page is importing files. The service's report about one of them does not end the import. */
  isImporting: boolean;
}>('file-list', { fileList: [], uploadPercent: 0, waitingFiles: [], isImporting: false });
