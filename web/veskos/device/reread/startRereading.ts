import type { Failure } from '../../api/client/serviceReply';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { noteAnswers, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { isDeviceStatusBusy } from '../../api/stores/tasks/busyStates';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager } from '../core/DeviceManager';
import { listDevicesInUse } from '../project/devicesInUse';
import { findDevices } from '../project/findDevices';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../reports/reportBus';
import { awaitReports } from './awaitReports';
import { findUnanswered } from './drawnAhead';
import { forgetMissedReports, SHOW_SECTIONS } from './missedReports';
import { rereadSection } from './rereadSection';

/**
 * How often a device on a visible or selected screen is read at most, although nothing gives a reason. This brings out
 * the lost reports of other consoles, and their T-bars on other screens, of which nothing tells.
 */
const PERIOD_MS = 30_000;
/** How much more rarely devices are read that no such screen uses. */
const IDLE_FACTOR = 4;
/**
 * How often the page looks for a device that is due. Each time it reads at most one, so that the reading does not grow
 * with the number of devices.
 */
const TICK_MS = 1000;
/** How many devices are read at the same time. With two, a single silent device does not hold up the others. */
const DEVICES_AT_ONCE = 2;
/** How long short work may go on without a word. Then the device is asked whether it is free, as that report may be lost. */
const SILENT_WORK_MS = 2000;
/** The work that is over within seconds. Until then, what was read would soon be out of date. */
const SHORT_WORK: readonly unknown[] = [
  ...[DeviceBusinessState.isTake, DeviceBusinessState.isScenePresets, DeviceBusinessState.isBusy],
  ...[DeviceBusinessState.inTheCaptureOrSaveImage, DeviceBusinessState.isCaptureImage],
];
/** After this many failures in a row, the pause before the next reading grows no more. */
const COUNTED_FAILURES = 4;

/** Sets another period, in milliseconds. It is for tests that wait for what was not reported. */
const PERIOD_STORAGE_KEY = 'vesko:reread-period-ms';

/** Whether a report is about inputs and outputs. The first byte of its tag names its topic. */
const isAboutConnectors = (tag: number) => tag >> 16 === DeviceReportTag.interfaceTag >> 16;

/** When a device was read, and what is known since. All times are those of `performance.now()`. */
interface Watch {
  readAtMs: number;
  heardAtMs: number;
  /** Whether a command of this console was carried out and not reported. */
  lacksReport: boolean;
  /** Whether inputs or outputs were reported to have changed. Nobody tells in which order such reports were made. */
  hasChangedConnectors: boolean;
  failures: number;
}

/**
 * Reads devices again whose state on the page may not be true any more. Reports are trusted. So this happens seldom:
 * when a report does not come, and otherwise once in a while. Returns a function that stops this.
 */
export function startRereading(periodMs = Number(pageStorage.getItem(PERIOD_STORAGE_KEY)) || PERIOD_MS): () => void {
  const watches = new Map<string, Watch>();
  const running = new Set<string>();

  function watchOf(sn: string): Watch {
    const nowMs = performance.now();
    const watch = watches.get(sn) ?? {
      readAtMs: nowMs,
      heardAtMs: nowMs,
      lacksReport: false,
      hasChangedConnectors: false,
      failures: 0,
    };
    watches.set(sn, watch);
    return watch;
  }

  function onReport({ tag = 0, protocolHeader: header }: PageReport): void {
    if (!header?.sn || !isDeviceAcceptedForLoading(header.sn)) return;
    const watch = watchOf(header.sn);
    watch.heardAtMs = performance.now();
    watch.hasChangedConnectors ||= isAboutConnectors(tag) && !isOwnReport(header);
  }

  function dueAtMs({ sn, online, status }: DeviceRecord, isInUse: boolean): number {
    const { readAtMs, heardAtMs, lacksReport, failures } = watchOf(sn);
    const factor = 2 ** Math.min(failures, COUNTED_FAILURES);
    if (online !== DeviceOnlineState.offline && SHORT_WORK.includes(status))
      return Math.max(readAtMs, heardAtMs) + Math.min(SILENT_WORK_MS, periodMs) * factor;
    if (lacksReport && failures === 0 && isReadable(sn)) return readAtMs;
    return readAtMs + periodMs * (isInUse ? 1 : IDLE_FACTOR) * factor;
  }

  function tick(): void {
    if (running.size >= DEVICES_AT_ONCE || !isConnected()) return;
    const inUse = listDevicesInUse();
    const nowMs = performance.now();
    const [next] = useDeviceListStore
      .getState()
      .deviceList.map((device) => ({ sn: device.sn, dueAtMs: dueAtMs(device, inUse.has(device.sn)) }))
      .filter(({ sn, dueAtMs }) => dueAtMs <= nowMs && !running.has(sn) && !isLoading(sn) && !isAtWork(sn))
      .sort((a, b) => Number(inUse.has(b.sn)) - Number(inUse.has(a.sn)) || a.dueAtMs - b.dueAtMs);
    if (!next) return;
    running.add(next.sn);
    void visit(next.sn, watchOf(next.sn)).finally(() => running.delete(next.sn));
  }

  const timer = setInterval(tick, Math.min(TICK_MS, periodMs / 3));
  // Only the service's lists tell of a device that has joined or left the project without a report.
  const listTimer = setInterval(() => isConnected() && void findDevices(), periodMs);
  return stopAll(
    forgetMissedReports,
    () => clearInterval(timer),
    () => clearInterval(listTimer),
    deviceReportBus.on(DEVICE_REPORT_CHANNEL, onReport),
    awaitReports((sn) => {
      watchOf(sn).lacksReport = true;
    }),
  );
}

const isConnected = () => serviceConnectionAtom.get().state === 'connected';

async function visit(sn: string, watch: Watch): Promise<void> {
  const isFree = isReadable(sn) && !isDeviceStatusBusy(readDeviceBaseInfo(sn));
  watch.readAtMs = performance.now();
  // If the device is free by now, its work is finished, and the sections that are read after this show the result.
  const failure = (isFree ? undefined : await rereadSection(sn, Key.baseInfo)) ?? (await readShow(sn, watch));
  watch.failures = failure ? watch.failures + 1 : 0;
  noteAnswers(sn, Boolean(failure?.isUnanswered));
}

/** Reads what changes during a show. What is due stays so until all of it was read. */
async function readShow(sn: string, watch: Watch): Promise<Failure | undefined> {
  const { lacksReport, hasChangedConnectors } = watch;
  Object.assign(watch, { lacksReport: false, hasChangedConnectors: false });
  for (const key of [...SHOW_SECTIONS, ...(hasChangedConnectors ? [Key.interfaceList] : [])]) {
    const isPossible = isReadable(sn) && !isAtWork(sn);
    const failure = isPossible ? await rereadSection(sn, key) : undefined;
    if (isPossible && !failure) continue;
    watch.lacksReport ||= lacksReport;
    watch.hasChangedConnectors ||= hasChangedConnectors;
    return failure;
  }
  return undefined;
}

/** Whether a gesture, an edit or a load is under way on a device. What was read then would soon be out of date. */
const isAtWork = (sn: string) => findUnanswered(sn) !== undefined;

/** Whether a device can be read, and no short work is about to change what that tells. */
const isReadable = (sn: string) => deviceManager.canLoad(sn) && !SHORT_WORK.includes(readDeviceBaseInfo(sn)?.status);

/**
 * Whether a device is being loaded. It needs no other reading then, because the load reads everything and repeats
 * itself after a failure.
 */
const isLoading = (sn: string) =>
  deviceManager.canLoad(sn) && useProjectDeviceStore.getState().readiness[sn]?.stage !== 'ready';
