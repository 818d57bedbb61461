// Writes traces to the report log. They show a technician afterwards why a wall stood still or was taken over by
// another device.
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { newTraceId } from '../../foundation/ids/pageIds';
import { reportLogger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isSignalLost } from '../connectors/interfaceState';
import { deviceManager } from '../core/DeviceManager';
import type { ReportHandlers, SignedReport } from './reportBus';

interface OpenCase {
  sn: string;
  interfaceId: number;
  screenIds: number[];
  traceId: string;
  startedAt: number;
}

/**
 * The open cases of one kind, such as walls that stand still for want of a signal. An interface has at most one open
 * case of each kind.
 */
class Cases {
  private readonly open = new Map<string, OpenCase>();

  constructor(
    private readonly label: { category: string; case: string; caseId: string },
    private readonly interfaceField: string,
  ) {}

  start(sn: string, interfaceId: number, screenIds: number[]): void {
    const key = `${sn}:${interfaceId}`;
    if (screenIds.length === 0 || this.open.has(key)) return;
    const opened = { sn, interfaceId, screenIds, traceId: newTraceId(), startedAt: Date.now() };
    this.open.set(key, opened);
    this.trace(opened, 'start');
  }

  end(isOver: (open: OpenCase) => boolean, phases = ['end']): void {
    for (const [key, open] of this.open) {
      if (!isOver(open)) continue;
      this.open.delete(key);
      for (const phase of phases) this.trace(open, phase);
    }
  }

  private trace({ interfaceId, ...details }: OpenCase, phase: string): void {
    const line = { ...this.label, phase, ...details, [this.interfaceField]: interfaceId, trigger: 'signal-loss' };
    reportLogger.info('[case]', line);
  }
}

const sourceLossFreezeCases = new Cases(
  { category: 'screen-sync', case: 'source-loss-freeze', caseId: '114' },
  'syncSourceId',
);
const outputBackupCases = new Cases(
  { category: 'output-backup', case: 'brixs-failover', caseId: '115' },
  'sourceInterfaceId',
);

export function trackSignalChanges(
  sn: string,
  before: readonly InterfaceRecord[],
  changed: readonly InterfaceRecord[],
) {
  for (const { interfaceId, state } of changed) {
    const old = before.find((record) => record.interfaceId === interfaceId);
    if (!old || isSignalLost(old.state) === isSignalLost(state)) continue;
    if (isSignalLost(state)) {
      sourceLossFreezeCases.start(sn, interfaceId, listSynchronisedScreens(sn, interfaceId));
      outputBackupCases.start(sn, interfaceId, listBackedUpScreens(sn, interfaceId));
    } else {
      const isOver = (open: OpenCase) => open.sn === sn && open.interfaceId === interfaceId;
      sourceLossFreezeCases.end(isOver);
      outputBackupCases.end(isOver);
    }
  }
}

/**
 * Lists the screens that stand still when this interface loses its signal. These are all screens of the device if the
 * interface is their genlock source, or else none.
 */
function listSynchronisedScreens(sn: string, interfaceId: number): number[] {
  const genlock = deviceManager.getDeviceStoreByKey(sn, Key.genlockInfo)?.genlock;
  if (genlock?.type !== GenlockSourceKind.interface || genlock.interfaceId !== interfaceId) return [];
  return readDeviceScreenList(sn).map(({ screenId }) => screenId);
}

function listBackedUpScreens(sn: string, interfaceId: number): number[] {
  const backups = deviceManager.getDeviceStoreByKey(sn, Key.backupDeviceScreen) ?? [];
  return readDeviceScreenList(sn)
    .filter(({ mosaic }) => mosaic.outputs.some((output) => output.interfaceId === interfaceId))
    .map(({ screenId }) => screenId)
    .filter((screenId) => backups.some((backup) => backup.screenId === screenId));
}

export const failoverReportHandlers: ReportHandlers = {
  // The failover is finished when the device reports the new outputs of its screens.
  [Tag.screenMosaicTag]({ protocolHeader: { sn }, protocolData: screens }: SignedReport<unknown>) {
    if (!Array.isArray(screens) || screens.length === 0) return;
    outputBackupCases.end((open) => open.sn === sn, ['tracking', 'end']);
  },
};
