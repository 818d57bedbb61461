import { sendOnce } from '../../api/changes/confirmChange';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { between } from '../../api/contract/fields';
import type { Body } from '../../api/contract/index';
import { postProjectImport } from '../../api/endpoints/projectFiles';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { TransferStatus, TransferType } from '../../foundation/enums/tasks';
import type { ProjectImportProgress } from '../../foundation/types/deviceMaintenance';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager } from '../core/DeviceManager';
import { wholeRecord, withBody } from '../reports/readReport';
import { listenToServiceReports } from '../reports/reportBus';
import { reloadProjectData } from './projectLoads';

export interface DeviceImport {
  percent: number;
  /** "unknown" stands for a device that has fallen silent, and may have imported the file or not. */
  state: 'ongoing' | 'done' | 'failed' | 'unknown';
}

/** How the import goes on each device, by serial number. */
export type ImportStates = Readonly<Record<string, DeviceImport>>;

/** How long the report of the result may come after the device has said that it is free again. */
const LATE_REPORT_MS = 3000;
/** How long all devices may be free and silent before the import is given up. A busy one may take any time. */
const SILENCE_MS = 10_000;

/** A device has begun the import and reported that it failed. */
export const IMPORT_FAILED = failedReply('a device did not import the project file');
/** A device has begun the import and did not say how it ended. */
export const IMPORT_UNANSWERED = failedReply('a device did not say how the import ended');

/** Imports a project file and follows the import on every device to its end. */
export async function importProject(
  request: Body<'POST vexhub/project/import'>,
  onStates: (states: ImportStates) => void,
  silenceMs = SILENCE_MS,
): Promise<Failure | undefined> {
  const snList = request.devices.map(({ sn }) => sn);
  // The devices are followed before the request, because their first reports may overtake the reply.
  const following = followImport(snList, onStates, silenceMs);
  try {
    const failure = await sendOnce(postProjectImport(request));
    // A service that does not answer may have begun all the same. Only the devices tell.
    if (failure && !failure.isInDoubt) {
      onStates({});
      return failure;
    }
    following.awaitSign();
    const ends = Object.values(await following.ended).map(({ state }) => state);
    if (ends.includes('failed')) return IMPORT_FAILED;
    return ends.includes('unknown') ? IMPORT_UNANSWERED : undefined;
  } finally {
    following.stop();
    for (const sn of snList) void deviceManager.refreshDeviceBusinessData(sn);
    reloadProjectData();
  }
}

function followImport(snList: readonly string[], onStates: (states: ImportStates) => void, silenceMs: number) {
  let states: ImportStates = Object.fromEntries(snList.map((sn) => [sn, { percent: 0, state: 'ongoing' }]));
  const working = new Set<string>();
  const timers: ReturnType<typeof setTimeout>[] = [];
  let silenceTimer: ReturnType<typeof setTimeout> | undefined;
  let end: (states: ImportStates) => void;
  const ended = new Promise<ImportStates>((resolve) => {
    end = resolve;
  });

  function set(sn: string, change: Partial<DeviceImport>): void {
    const old = states[sn];
    if (old?.state !== 'ongoing') return;
    states = { ...states, [sn]: { ...old, ...change } };
    onStates(states);
    if (Object.values(states).every(({ state }) => state !== 'ongoing')) end(states);
  }
  const giveUp = (sn: string) => set(sn, { state: 'unknown' });

  function awaitSign(): void {
    clearTimeout(silenceTimer);
    silenceTimer = setTimeout(() => (working.size > 0 ? awaitSign() : snList.forEach(giveUp)), silenceMs);
  }

  function onProgress({ percent, state, type }: ProjectImportProgress, sn: string): void {
    if (type !== TransferType.import || !snList.includes(sn)) return;
    awaitSign();
    if (state === TransferStatus.ongoing) set(sn, { percent });
    else set(sn, { percent, state: state === TransferStatus.success ? 'done' : 'failed' });
  }

  /** Ends the import of a device that has left, or is free again, without a result. It has none to give any more. */
  function onDevices({ allDeviceList }: ReturnType<typeof useDeviceListStore.getState>): void {
    for (const sn of snList) {
      const device = allDeviceList.find((listed) => listed.sn === sn);
      if (!device || device.online === DeviceOnlineState.offline) giveUp(sn);
      else if (device.status === DeviceBusinessState.inTheProjectFileApplication) working.add(sn);
      else if (working.delete(sn)) timers.push(setTimeout(giveUp, LATE_REPORT_MS, sn));
    }
  }

  const stop = stopAll(
    listenToServiceReports({
      [Tag.projectImportProgressTag]: withBody(
        wholeRecord<ProjectImportProgress>({ percent: between(0, 100) }),
        onProgress,
      ),
    }),
    useDeviceListStore.subscribe(onDevices),
    serviceConnectionAtom.subscribe(({ state }) => state === 'lost' && snList.forEach(giveUp)),
    () => [silenceTimer, ...timers].forEach(clearTimeout),
  );
  onStates(states);
  return { ended, awaitSign, stop };
}
