import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { deviceManager } from '../core/DeviceManager';
import { findDevices } from '../project/findDevices';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../reports/reportBus';
import { forgetDoubts, isInDoubt, listTouchedSections, noteDoubt, SHOW_SECTIONS } from './doubts';
import { isDrawnAhead } from './drawnAhead';
import { rereadSection } from './rereadSection';

/** How often the page looks for a device that is due. Each time it begins at most one, however many reports come. */
const TICK_MS = 100;
/** How many devices are read at the same time. With two, a single silent device does not hold up the others. */
const DEVICES_AT_ONCE = 2;
/** How long a device must have sent no report before it is read again. */
const QUIET_MS = 300;
/** How often a device is read while it reports a take or a loading preset. The report of the end may get lost. */
const SWITCHING_MS = 1000;
/**
 * How often a device on a visible or selected screen is read in any case. Nothing announces a lost report, nor a T-bar
 * that another console moves. All other devices are read at the slower pace below.
 */
const IN_USE_MS = 3000;
const IDLE_MS = 30_000;

const SWITCHING_STATES = [DeviceBusinessState.isTake, DeviceBusinessState.isScenePresets];

/** When a device was read and when it may be read next. All times are those of `performance.now()`. */
interface Watch {
  readAtMs: number;
  /** When the device will have sent no report for long enough. Infinite if none has come since the last reading. */
  quietAtMs: number;
  /**
   * The earliest time for the next reading. It is put off while the operator changes something on the device, and after
   * a failed reading.
   */
  notBeforeMs: number;
  hasFailed: boolean;
}

/**
 * Reads the devices again and again, so that the page always ends up with their true state, even when reports come
 * late, twice, out of order or never. Returns a function that stops this.
 */
export function startRereading(): () => void {
  const watches = new Map<string, Watch>();
  const running = new Set<string>();

  function watchOf(sn: string): Watch {
    const watch = watches.get(sn) ?? {
      readAtMs: performance.now(),
      quietAtMs: Infinity,
      notBeforeMs: 0,
      hasFailed: false,
    };
    watches.set(sn, watch);
    return watch;
  }

  function onReport({ tag = 0, protocolHeader: header }: PageReport): void {
    const keys = listTouchedSections(tag);
    if (!keys || !header?.sn || !isDeviceAcceptedForLoading(header.sn)) return;
    noteDoubt(header.sn, keys);
    const watch = watchOf(header.sn);
    watch.quietAtMs = performance.now() + QUIET_MS;
    if (isOwnReport(header)) watch.notBeforeMs = watch.quietAtMs;
  }

  function tick(): void {
    if (running.size >= DEVICES_AT_ONCE || serviceConnectionAtom.get().state !== 'connected') return;
    const inUse = listDevicesInUse();
    const nowMs = performance.now();
    const [next] = useDeviceListStore
      .getState()
      .deviceList.map(({ sn, status }) => {
        const watch = watchOf(sn);
        const periodMs = SWITCHING_STATES.includes(status) ? SWITCHING_MS : inUse.has(sn) ? IN_USE_MS : IDLE_MS;
        const wholeAtMs = watch.readAtMs + periodMs;
        const dueAtMs = Math.max(Math.min(wholeAtMs, watch.quietAtMs), watch.notBeforeMs);
        return { sn, watch, dueAtMs, isWhole: wholeAtMs <= nowMs };
      })
      .filter(({ sn, dueAtMs }) => dueAtMs <= nowMs && !running.has(sn) && !isLoading(sn) && !isDrawnAhead(sn))
      .sort((a, b) => Number(inUse.has(b.sn)) - Number(inUse.has(a.sn)) || a.dueAtMs - b.dueAtMs);
    if (!next) return;
    running.add(next.sn);
    void visit(next.sn, next.watch, next.isWhole).finally(() => running.delete(next.sn));
  }

  const timer = setInterval(tick, TICK_MS);
  return stopAll(forgetDoubts, () => clearInterval(timer), deviceReportBus.on(DEVICE_REPORT_CHANNEL, onReport));
}

async function visit(sn: string, watch: Watch, isWhole: boolean): Promise<void> {
  watch.quietAtMs = Infinity;
  if (isWhole) watch.readAtMs = performance.now();
  const isAway = !isFree(sn);
  const isWanted = (key: Key) =>
    isInDoubt(sn, key) || (key === Key.baseInfo ? isAway : (isWhole || isAway) && SHOW_SECTIONS.includes(key));

  // The device's state is read first. If the device is free by then, its work is finished, and the sections that are
  // read after it show the result.
  for (const key of [Key.baseInfo, ...SHOW_SECTIONS, Key.interfaceList].filter(isWanted)) {
    if (key !== Key.baseInfo && !deviceManager.canLoad(sn)) break;
    const failure = await rereadSection(sn, key);
    if (failure) {
      // A device that refuses may have left without a report. Only the service's list of devices can tell.
      if (!watch.hasFailed && !isAway && failure.code !== ReplyCode.failure) void findDevices();
      Object.assign(watch, { hasFailed: true, notBeforeMs: performance.now() + IN_USE_MS, quietAtMs: 0 });
      return;
    }
    if (isDrawnAhead(sn)) watch.quietAtMs = Math.min(watch.quietAtMs, performance.now());
  }
  watch.hasFailed = false;
}

function isFree(sn: string): boolean {
  const device = readDeviceBaseInfo(sn);
  return device?.online !== DeviceOnlineState.offline && device?.status === DeviceBusinessState.businessFree;
}

/**
 * True while a device is being loaded. It needs no other reading then, because the load reads everything and repeats
 * itself after a failure.
 */
const isLoading = (sn: string) =>
  deviceManager.canLoad(sn) && useProjectDeviceStore.getState().readiness[sn]?.stage !== 'ready';

/** Gives the devices of the screens that are selected or shown on the canvas. */
function listDevicesInUse(): Set<string> {
  const { screenListModel, screenEditSelectEdit, viewScreenList } = useEditorStore.getState();
  const guids = new Set([...screenEditSelectEdit.selectScreenslist, ...viewScreenList]);
  return new Set(screenListModel.flatMap(({ guid, snList }) => (guids.has(guid) ? snList : [])));
}
