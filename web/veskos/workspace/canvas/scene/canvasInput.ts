/*
 * Collects the state that the canvas is built from, and tells when it changes. `readCanvasInput`
 * takes everything at once, so one build works from one snapshot, while the two watchers divide
 * the changes by what they make stale: the windows with their layers, or the layers alone. A field
 * that a builder starts to read has to be watched in the matching group, or the canvas keeps its
 * old look until something else changes.
 */
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useScreenResourceStateStore } from '../../../api/stores/screenResourceState';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../../foundation/stores/storeFields';
import { stopAll } from '../../../foundation/utils/stopAll';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { resourceNoticesAtom } from '../../../layers/resourceNotices';
import { transitionsAtom } from '../../../scenes/switching/transitions';
import { screenSizeMapAtom } from '../../../screens/canvas/screenSizeMap';
import { osdTickAtom } from './osdTicks';
import { listDrawnScreens, screenPagingAtom } from './screenPaging';

/**
 * Derived from the reader, so a field added there reaches the builders without a second
 * declaration.
 */
export type CanvasInput = ReturnType<typeof readCanvasInput>;

/**
 * The editor's state is spread first, so the fields named after it win over any of the same name.
 * Later changes of the stores show only in the next call.
 */
export const readCanvasInput = () => ({
  ...useEditorStore.getState(),
  drawnGuids: listDrawnScreens(screenPagingAtom.get()),
  notices: resourceNoticesAtom.get(),
  transitions: transitionsAtom.get(),
  sizes: screenSizeMapAtom.get(),
  areResourcesShown: Boolean(useScreenResourceStateStore.getState().screenResouceState),
});

/** Calls back when something changes that `buildViewWindows` reads. */
export const watchWindowInput = (onChange: () => void) =>
  stopAll(
    watchFields(
      useEditorStore,
      ['screenListModel', 'activatedScreen', 'screensBlockage', 'screenResourceModel', 'screenSenseLock'],
      onChange,
    ),
    watchFields(useDeviceListStore, ['deviceList'], onChange),
    useScreenResourceStateStore.subscribe(onChange),
    deviceManager.watchSection(DeviceStoreKey.xml, onChange),
    deviceManager.watchSection(DeviceStoreKey.interfaceList, onChange),
    deviceManager.watchSection(DeviceStoreKey.dataLoadList, onChange),
    deviceManager.watchSection(DeviceStoreKey.sourceBackup, onChange),
    ...[screenPagingAtom, resourceNoticesAtom, screenSizeMapAtom].map((atom) => atom.subscribe(onChange)),
  );

/** Calls back when something changes that `buildCanvasScene` reads besides the windows. */
export const watchLayerInput = (onChange: () => void) =>
  stopAll(
    watchFields(useEditorStore, ['layerList', 'selectedLayerIdData', 'selectedComponentIds'], onChange),
    deviceManager.watchSection(DeviceStoreKey.liveBkgSourceList, onChange),
    deviceManager.watchSection(DeviceStoreKey.pictureList, onChange),
    transitionsAtom.subscribe(onChange),
    osdTickAtom.subscribe(onChange),
  );
