import { PowerMode } from '../enums/device';
import type { EthernetSettings, PicturePolling, SmartFile } from '../types/consoleSettings';
import type { PtzSignalRecord } from '../types/peripherals';
import { createAtom } from './atom';

export const ptzSignalListState = createAtom<readonly PtzSignalRecord[]>('ptz-signal-list', []);

export const picturePollingState = createAtom<PicturePolling>('picture-polling', {
  startId: 0,
  pollingSetting: {},
  pictureList: [],
});

/** The key of the desk that was pressed last among those for which the console's settings turn to another tab. */
export const pageJumpCommand = createAtom<{ command: number } | undefined>('page-jump-command', undefined);

/** How the console can be switched off. */
export type ConsolePower = PowerMode.restart | PowerMode.softShowdown;

/** The question before the console restarts or shuts down. */
export const powerDialogState = createAtom<{ visible: boolean; mode: ConsolePower }>('power-dialog', {
  visible: false,
  mode: PowerMode.restart,
});

/** Unset until the service has announced it. */
export const consoleNetworkState = createAtom<{ ethernet: EthernetSettings } | undefined>('console-network', undefined);

/** The documents that the console can show, and the import of new ones. */
export const fileListState = createAtom<{
  fileList: readonly SmartFile[];
  uploadPercent: number;
  /** The paths of the files that are still to be imported. */
  waitingFiles: readonly string[];
  /** This page imports files. The service's report of one of them does not end that. */
  isImporting: boolean;
}>('file-list', { fileList: [], uploadPercent: 0, waitingFiles: [], isImporting: false });
