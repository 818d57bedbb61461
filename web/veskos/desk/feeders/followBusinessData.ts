/*
 * Feeds the lists of the desk from the page's stores and device sections by calling the functions
 * of businessFeed. The following is started and ended either by messages from the desk's window or
 * by the life of a React component. Once started, it loads everything, then answers each kind of
 * change with the smallest listing that covers it. Bursts of changes are gathered by rate limits,
 * and all subscriptions end through one function built by stopAll.
 */
import { useEffect } from 'react';
import * as v from 'valibot';
import { isEqual } from '../../../common/isEqual';
import { COMMON_THROTTLE_INTERVAL, rateLimit } from '../../../common/rateLimit';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { oneOrMany, withBody } from '../../device/reports/readReport';
import { listenToReports } from '../../device/reports/reportBus';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { useScreenStore } from '../../screens/stores/screenStore';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import type { MessagesToVesko } from '../windows/windowMessages';
import { listenToVirtual } from '../windows/windowMessengers';
import {
  changeInputDevice,
  getSourceMapSn,
  pushFullBusinessData,
  pushLists,
  refreshInputSourceMap,
  reloadSelectedInputs,
} from './businessFeed';

/** The sections of a device that may change its sources. */
const SOURCE_SECTIONS = [
  DeviceStoreKey.interfaceList,
  DeviceStoreKey.baseInfo,
  DeviceStoreKey.subcardList,
  DeviceStoreKey.pictureList,
];

/**
 * Lists what the desk's window asks for, and keeps the lists current while it is open. Gives the function that ends it.
 */
export function feedBusinessData(): () => void {
  // Does nothing until the window has reported ready, so a close message or the final stop may
  // come first.
  let stopFollowing = () => {};
  function showSources({ sn, signalType }: MessagesToVesko[VirtualConsoleTag.changeDeviceTag]): Promise<void> {
    // An empty serial number is stored as undefined, which the later check of the selected device
    // takes as no selection. The store is written before the sources are loaded.
    useConsoleConfigStore.setState({ selectDeviceSn: sn || undefined, currentAttrIndex: signalType });
    return changeInputDevice(sn, signalType, useConsoleConfigStore.getState().consoleType);
  }
  // The arrow looks the variable up when the feed ends. Passing stopFollowing itself would bind
  // the empty function from above.
  return stopAll(
    () => stopFollowing(),
    listenToVirtual({
      [VirtualConsoleTag.virtualConsoleReady]() {
        // The window may report ready again without a close in between. Without this call the
        // earlier subscriptions would stay and each change would be listed twice.
        stopFollowing();
        stopFollowing = followBusinessData();
      },
      [VirtualConsoleTag.virtualConsoleClose]: () => stopFollowing(),
      [VirtualConsoleTag.changeDeviceTag]: showSources,
      [VirtualConsoleTag.changeSourceTypeTag]: showSources,
      [VirtualConsoleTag.changeBatchBindDeviceTag]: ({ sn }) => refreshInputSourceMap(sn),
      [VirtualConsoleTag.orlanminiDataChangeTag]: ({ miniSn }) =>
        useConsoleConfigStore.setState({ orlanminiSelectedSn: miniSn }),
    }),
  );
}

/** Keeps the lists current for a page of the console itself, while it is shown. */
export const useConsoleDeviceSubscription = () => useEffect(followBusinessData, []);

/**
 * Returns the function that ends the following, which is also the cleanup that useEffect expects.
 */
function followBusinessData(): () => void {
  // With leading off, the first change waits as well, so several reports in one interval lead to
  // one run with the newest state.
  const soon = (work: () => unknown) => rateLimit(work, COMMON_THROTTLE_INTERVAL, { leading: false });
  const listSoon = soon(pushLists);
  // Serial numbers of devices whose sources changed since the last run. The watchers of all source
  // sections add to this one set.
  const sources = new Set<string>();

  // The selection is read when the work runs, not when the change came. If A and B changed while A
  // is selected and the source map belongs to C, only the selected inputs are loaded again.
  const listSourcesSoon = soon(() => {
    const { selectDeviceSn } = useConsoleConfigStore.getState();
    const sourceMapSn = getSourceMapSn();
    if (selectDeviceSn && sources.has(selectDeviceSn)) void reloadSelectedInputs();
    if (sourceMapSn && sources.has(sourceMapSn)) void refreshInputSourceMap(sourceMapSn);
    // The loads above are not awaited, so serial numbers noted while they run stay for the next
    // run. Without clearing, one change would cause reloads at every later run.
    sources.clear();
  });
  const noteIn = (changed: Set<string>, workSoon: () => void) => (sn: string) => {
    changed.add(sn);
    workSoon();
  };

  // The serial numbers of the last full load. It starts empty, so an empty device list at the
  // start leads to a plain listing and no full load.
  let listedSns: readonly string[] = [];
  /** Follows the devices. A change of their own records must not load all sources again. */
  function followDevices(): void {
    const snList = useDeviceListStore.getState().deviceList.map(({ sn }) => sn);
    // With a and b listed, a new name for a leaves the serial numbers equal and only the lists are
    // sent. A new device c makes them differ and everything is loaded.
    if (isEqual(snList, listedSns)) {
      listSoon();
      return;
    }
    // Set before the load begins, so a change of records during the load is compared with the new
    // list and does not start a second full load.
    listedSns = snList;
    void pushFullBusinessData();
  }
  // The first listing is made here and does not wait for a store to change.
  followDevices();

  // The two cancels drop runs that are still waiting, which would otherwise fire after the
  // following has ended.
  return stopAll(
    listSoon.cancel,
    listSourcesSoon.cancel,
    watchFields(useDeviceListStore, ['deviceList', 'allDeviceList'], followDevices),
    watchFields(useProjectDeviceStore, ['project'], () => void pushFullBusinessData()),
    watchFields(useScreenStore, ['allScreen'], () => listSoon()),
    deviceManager.watchSection(DeviceStoreKey.presetList, () => listSoon()),
    ...SOURCE_SECTIONS.map((key) => deviceManager.watchSection(key, noteIn(sources, listSourcesSoon))),
    noteCreations(),
  );
}

/**
 * Parsing with v.object drops other entries, so the parsed object holds the guid alone. When
 * several normal screens are reported together, the first one is kept.
 */
const CREATED = v.object({ guid: v.string() });

/** Tells the page on which habits are edited of new objects. Each device of a screen or preset reports it. */
const noteCreations = () =>
  listenToReports({
    [Tag.createNormalScreenTag]: withBody(oneOrMany(CREATED), ([createScreen]) =>
      useBizModelStore.setState({ createScreen }),
    ),
    [Tag.createSuperScreenTag]: withBody(CREATED, (createScreen) => useBizModelStore.setState({ createScreen })),
    [Tag.sceneCreateTag]: withBody(CREATED, (createPreset) => useBizModelStore.setState({ createPreset })),
  });
