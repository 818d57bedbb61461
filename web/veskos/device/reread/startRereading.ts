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

/** At most one device is begun in this time, however many reports come. */
const TICK_MS = 100;
/** Each sends one request at a time. With two, one silent device does not hold up the others. */
const DEVICES_AT_ONCE = 2;
/** After the last report of a device. */
const QUIET_MS = 300;
/** While it says that it takes or loads, since the report of the end may get lost. */
const SWITCHING_MS = 1000;
/** Nothing tells of a lost report, nor of another console's T-bar. So every device is read this often in any case. */
const IN_USE_MS = 3000;
const IDLE_MS = 30_000;

const SWITCHING_STATES = [DeviceBusinessState.isTake, DeviceBusinessState.isScenePresets];

/** Times are those of `performance.now()`. */
interface Watch {
  readAtMs: number;
  /** When it will have been quiet for long enough. */
  quietAtMs: number;
  /** Not before this: the operator's hand is at work, or the last read has failed. */
  notBeforeMs: number;
  hasFailed: boolean;
}

/**
 * Makes the page end as the devices are, whether their reports came late, twice, out of order or never. Gives the
 * function that ends it.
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

  // The state comes first: what is read after a "free" is what the work has left.
  for (const key of [Key.baseInfo, ...SHOW_SECTIONS, Key.interfaceList].filter(isWanted)) {
    if (key !== Key.baseInfo && !deviceManager.canLoad(sn)) break;
    const failure = await rereadSection(sn, key);
    if (failure) {
      // A device that refuses may have gone without a word, which only the service can tell.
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

/** Its load reads everything, and tries again by itself. */
const isLoading = (sn: string) =>
  deviceManager.canLoad(sn) && useProjectDeviceStore.getState().readiness[sn]?.stage !== 'ready';

/** Those of the screens that are selected or on the canvas. */
function listDevicesInUse(): Set<string> {
  const { screenListModel, screenEditSelectEdit, viewScreenList } = useEditorStore.getState();
  const guids = new Set([...screenEditSelectEdit.selectScreenslist, ...viewScreenList]);
  return new Set(screenListModel.flatMap(({ guid, snList }) => (guids.has(guid) ? snList : [])));
}
