import { newestOnly } from '../../../../common/newestOnly';
import { type RateLimited, rateLimit } from '../../../../common/rateLimit';
import { findTrueAddress, mayBeVirtual } from '../../../../veskos/api/client/trueAddress';
import { Retries } from '../../../../veskos/device/core/Retry';
import { hasMoved } from '../../../../veskos/device/echo/echoUrl';
import { isLayerDrawn } from '../../../../veskos/device/layerRules/drawnLayers';
import { getScreenLayers } from '../../../../veskos/device/layerRules/layerLookup';
import { keepSame } from '../../../../veskos/device/reports/listChanges';
import type { ReportCause } from '../../../../veskos/device/reports/NewestValues';
import { VIRTUAL_DEVICE_HOST } from '../../../../veskos/foundation/config/requestConstants';
import { DEVICE_BLOCKING_STATES, DeviceOnlineState } from '../../../../veskos/foundation/enums/device';
import { RegionFlag } from '../../../../veskos/foundation/enums/deviceData';
import { tagSequence } from '../../../../veskos/foundation/ids/tagSequence';
import { logger } from '../../../../veskos/foundation/logging/logger';
import type { Change } from '../../../../veskos/foundation/stores/change';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { PageReport } from '../../../../veskos/foundation/types/pageReport';
import type { DeviceScreenInfo } from '../../../../veskos/foundation/types/screen';
import { stopAll } from '../../../../veskos/foundation/utils/stopAll';
import { getPageSource } from '../../../client/pageSource';
import { onEveryReport } from '../../../link/serviceLink';
import { useMiniPageStore } from '../../../stores/miniPageStore';
import { followEchoChoices } from './followEchoChoices';
import { followOrigins } from './followOrigins';
import { findScreenObstacle } from './obstacles';
import { endStreams, playStreams } from './playStreams';
import { ESSENTIAL_SECTIONS, readDevices, readSection, SECTION_READERS, type SectionName } from './readSections';
import { findChosenScreen } from './selection';
import { type ScreenName, takeInReport } from './switcherReports';
import {
  changeSection,
  clearSwitcher,
  type KeptName,
  type KeptSections,
  newestOf,
  type SwitcherState,
  useSwitcherStore,
} from './switcherStore';

/** How often a section is read again at most. An operator at the console may change things ten times a second. */
const REREAD_EVERY_MS = 500;

/** How often the cameras are read, since no switcher reports how they are. */
const CAMERAS_EVERY_MS = 30_000;

const SECTIONS = Object.keys(SECTION_READERS) as SectionName[];
const KEPT: readonly KeptName[] = ['device', ...SECTIONS];

const isThere = (sn: string) => {
  const { service, deviceBaseList } = useMiniPageStore.getState();
  return service === 'connected' && deviceBaseList.some((device) => device.sn === sn);
};

/** Whether the switcher does work such as the import of a project, after which everything on it may be different. */
const isBlocked = (device: DeviceRecord | undefined) =>
  device !== undefined && DEVICE_BLOCKING_STATES.includes(device.status);

/** Virtual devices run on this computer, whatever address they show. */
async function isVirtualDevice(device: DeviceRecord): Promise<boolean> {
  const address = mayBeVirtual(device) ? await findTrueAddress(device.ip).catch(() => undefined) : device.ip;
  return address === VIRTUAL_DEVICE_HOST;
}

function findCause({ tag = 0, protocolHeader: header }: PageReport): ReportCause {
  const by = header?.source === getPageSource() ? 'this console' : header?.source ? 'another console' : 'nobody';
  return { tag, seq: header?.seq ?? 0, by };
}

const countUp = (counts: SwitcherState['exchanges'], keys: readonly (string | number)[]) => ({
  ...counts,
  ...Object.fromEntries(keys.map((key) => [key, (counts[key] ?? 0) + 1])),
});

/**
 * Reads a switcher and follows its reports, until the function that this gives is called. What comes after that is
 * dropped, so that nothing of one switcher ever shows for the next one.
 */
export function followSwitcher(sn: string): () => void {
  const { getState, setState } = useSwitcherStore;
  const retries = new Retries<KeptName | 'all'>();
  const rereadings = new Map<KeptName, RateLimited<[]>>();
  let isOpen = true;
  /** The readings of everything. Older ones stop at their next step. */
  const readings = newestOnly(() => () => isOpen);

  /** Reads the record of the switcher. */
  async function readDevice(): Promise<boolean> {
    const takeIn = newestOf('device').beginReading(tagSequence.next());
    const listed = (await readDevices())?.find((one) => one.sn === sn);
    const isVirtual = listed !== undefined && (await isVirtualDevice(listed));
    if (listed && isOpen) {
      setState({ isVirtual });
      takeIn(listed);
    }
    return listed !== undefined;
  }

  function reread(name: KeptName): void {
    async function read(): Promise<void> {
      const isRead = !isOpen || (await (name === 'device' ? readDevice() : readSection(name)));
      if (isRead) retries.of(name).reset();
      else if (isOpen && isThere(sn)) retries.of(name).later(() => reread(name));
    }
    const run = rereadings.get(name) ?? rateLimit(read, REREAD_EVERY_MS, { leading: false });
    rereadings.set(name, run);
    run();
  }

  /** Reads all sections, one after another, because the console's page needs connections too. */
  async function readAll(): Promise<void> {
    const isCurrent = readings.begin();
    const isListed = await readDevice();
    if (!isCurrent()) return;
    const missing: SectionName[] = [];
    for (const name of isListed ? SECTIONS : []) {
      if (!(await readSection(name))) missing.push(name);
      if (!isCurrent()) return;
    }
    if (!isListed || missing.some((name) => ESSENTIAL_SECTIONS.includes(name))) {
      logger.warn('[switcher] not everything could be read', { sn, missing });
      // Old data still shows. When the switcher is gone, the list of devices tells.
      if (getState().readingCount === 0) setState({ stage: 'unreadable' });
      if (isThere(sn)) retries.of('all').later(readAll);
      return;
    }
    retries.of('all').succeed();
    setState(({ readingCount }) => ({ stage: 'ready', readingCount: readingCount + 1 }));
  }

  function noteExchange(screens?: readonly ScreenName[]): void {
    const { screens: all, exchanges, screenGuid, selectedLayerIds } = getState();
    const isNamed = ({ guid, screenId }: ScreenName) =>
      !screens?.length ||
      screens.some((one) => (one.screenGuid ?? one.guid ?? guid) === guid && (one.screenId ?? screenId) === screenId);
    const exchanged = all.filter(isNamed).map(({ guid }) => guid);
    setState({
      exchanges: countUp(exchanges, exchanged),
      selectedLayerIds: screenGuid !== undefined && exchanged.includes(screenGuid) ? [] : selectedLayerIds,
    });
    // The layers are read again, because what the gesture had drawn ahead has never reached the switcher.
    reread('layers');
  }

  const noteDeletion = (layerIds: readonly number[]) =>
    setState(({ exchanges }) => ({ exchanges: countUp(exchanges, layerIds) }));

  /** Reads everything anew. Reports may have been missed, so the ids of layers may belong to others by now. */
  function readAnew(): void {
    noteExchange();
    void readAll();
  }

  const effects = {
    read: <Name extends SectionName>(name: Name) => getState()[name],
    reread,
    noteExchange,
    noteDeletion,
    changeDevice: (make: Change<DeviceRecord>) =>
      newestOf('device').changeAsAnswered((device) => device && make(device)),
  };

  let wasThere = isThere(sn);
  function noteDevices(): void {
    const isThereNow = isThere(sn);
    if (isThereNow === wasThere) return;
    wasThere = isThereNow;
    if (isThereNow) {
      readAnew();
      return;
    }
    retries.reset();
    effects.changeDevice((device) => ({ ...device, online: DeviceOnlineState.offline }));
  }

  clearSwitcher();
  if (wasThere) void readAll();
  const cameras = setInterval(() => {
    if (wasThere && getState().stage === 'ready') void readSection('cameras');
  }, CAMERAS_EVERY_MS);
  return stopAll(
    clearSwitcher,
    () => {
      isOpen = false;
      clearInterval(cameras);
      retries.reset();
      for (const run of rereadings.values()) run.cancel();
    },
    useMiniPageStore.subscribe(noteDevices),
    useSwitcherStore.subscribe(({ device, streams, echoChoices, doubtCounts }, old) => {
      if (doubtCounts !== old.doubtCounts)
        for (const name of KEPT) if (doubtCounts[name] !== old.doubtCounts[name]) reread(name);
      const isElsewhere = device && old.device && hasMoved(device, old.device);
      const isNews = isElsewhere || streams !== old.streams || echoChoices !== old.echoChoices;
      if (device && isNews) playStreams(device, streams);
      if (device && isBlocked(old.device) && !isBlocked(device)) readAnew();
    }),
    () => endStreams(sn),
    onEveryReport((report) => {
      if (report.protocolHeader?.sn !== sn) return;
      const cause = findCause(report);
      takeInReport(report, {
        ...effects,
        change: (name, change) => changeSection(name, change as unknown as Change<KeptSections[typeof name]>, cause),
      });
    }),
    keepSelection(),
    followOrigins(),
    followEchoChoices(),
  );
}

/** Keeps a screen chosen while there is any, and only layers selected that can be seen. */
function keepSelection(): () => void {
  return useSwitcherStore.subscribe((state) => {
    const { stage, screens, layers, screenGuid, selectedLayerIds } = state;
    // Until everything is read, nobody knows which screen has something to arrange.
    if (stage !== 'ready') return;
    const chosen = findChosenScreen(state) ?? findFirstScreen(screens, layers);
    const living = keepSame(
      selectedLayerIds,
      selectedLayerIds.filter((id) => layers.some((layer) => layer.layerId === id && isLayerDrawn(layer))),
    );
    if (chosen?.guid !== screenGuid || living !== selectedLayerIds) {
      useSwitcherStore.setState({ screenGuid: chosen?.guid, selectedLayerIds: living });
    }
  });
}

/** Finds a screen to show, if possible one with a preview that can be arranged. */
function findFirstScreen(screens: readonly DeviceScreenInfo[], layers: readonly LayerRecord[]) {
  const editable = screens.filter((screen) => !findScreenObstacle(screen));
  const hasLayers = ({ guid }: DeviceScreenInfo) => getScreenLayers(guid, layers, [RegionFlag.PVW]).some(isLayerDrawn);
  return editable.find(hasLayers) ?? editable[0] ?? screens[0];
}
