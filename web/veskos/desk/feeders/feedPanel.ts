import { COMMON_THROTTLE_INTERVAL, rateLimit } from '../../../common/rateLimit';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { listAwaitedDevices } from '../../device/core/awaitedDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { pictureImportsAtom } from '../../device/pictures/pictureAddress';
import { deviceReportBus } from '../../device/reports/reportBus';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { ScreenType } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import { SWITCHER_MODELS } from '../../foundation/tables/modelLists';
import { stopAll } from '../../foundation/utils/stopAll';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isSavingPreset } from '../../scenes/panel/presetDialog';
import { useScreenStore } from '../../screens/stores/screenStore';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { WorkerMessageType } from '../../worker/protocol';
import { numberLayers } from '../layerKeys/layersOnDesk';
import { takeChangedFields } from '../mirror/sendChanges';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { hasMultiviewerConnector } from './panelSources';
import { LISTS_ON_KEYS, readPanelLayers, readPanelScreens, readPanelSources } from './readPanel';

const WATCHED_SECTIONS = [
  DeviceStoreKey.layerList,
  DeviceStoreKey.interfaceList,
  DeviceStoreKey.pictureList,
  DeviceStoreKey.sourceBackup,
  DeviceStoreKey.xml,
  DeviceStoreKey.subcardList,
  DeviceStoreKey.dataLoadList,
];

/** The longest time for which a slow device keeps the desk from being told of the others. */
export const LOADING_PATIENCE_MS = 5000;

type Panel = ReturnType<typeof readPanel>;

/**
 * Tells the worker what the keys are to show, whenever that has changed in the page's stores. Gives the function that
 * ends it.
 */
export function feedPanel(bridge: ConsoleWorkerBridge): () => void {
  let sent: Partial<Panel> = {};
  let isLoading = true;
  const patience = setTimeout(() => {
    isLoading = false;
    feed();
  }, LOADING_PATIENCE_MS);

  function feed(): void {
    if (!useDeviceListStore.getState().deviceList.some(({ modelId }) => SWITCHER_MODELS.includes(modelId))) {
      if (sent.show) bridge.sendDataChangeCommand(Tag.clearPanelBusinessTag, undefined);
      sent = {};
      return;
    }
    const loadingSnList = listAwaitedDevices(LISTS_ON_KEYS);
    isLoading &&= loadingSnList.length > 0;
    const panel = readPanel({ isLoading, loadingSnList });
    const changed = takeChangedFields(sent, panel);
    if (changed) sendChanges(bridge, panel, new Set(Object.keys(changed) as (keyof Panel)[]));
  }
  feed();

  const feedSoon = rateLimit(feed, COMMON_THROTTLE_INTERVAL, { leading: false });
  const request = () => feedSoon();
  function sendLayersAgain(): void {
    delete sent.panelAllLayers;
    request();
  }
  return stopAll(
    feedSoon.cancel,
    // The worker is told of the layer that a key selects without this feed. A click may follow at once.
    bridge.listen(({ type }) => {
      if (type === WorkerMessageType.LayerKey) sendLayersAgain();
    }),
    // It is told of deleted layers too. Those that come in their place may look the same.
    deviceReportBus.on('layers-deleted', sendLayersAgain),
    deviceReportBus.on('layers-corrected', sendLayersAgain),
    () => clearTimeout(patience),
    ...[useEditorStore, useScreenStore, useDeviceListStore, useConsoleConfigStore].map((store) =>
      store.subscribe(request),
    ),
    watchFields(useProjectDeviceStore, ['readiness'], request),
    pictureImportsAtom.subscribe(request),
    ...WATCHED_SECTIONS.map((key) => deviceManager.watchSection(key, request)),
  );
}

function readPanel(loading: { isLoading: boolean; loadingSnList: readonly string[] }) {
  const editor = useEditorStore.getState();
  const { signalType, sourceList, selectDevice } = readPanelSources();
  const screens = readPanelScreens();
  const panelAllLayers = readPanelLayers();
  const isMultiviewer = ({ type }: (typeof screens)[number]) => type === ScreenType.MVR;
  return {
    show: {
      ...loading,
      allScreenList: screens.filter((screen) => !isMultiviewer(screen)),
      projectSnList: useDeviceListStore.getState().deviceList.map(({ sn }) => sn),
      orderData: useScreenStore.getState().screenOrderData,
    },
    multiviewers: screens.filter(isMultiviewer),
    activation: { activatedScreen: editor.activatedScreen },
    panelAllLayers,
    layersNumber: numberLayers(panelAllLayers),
    device: { selectDevice },
    sources: { signalType, sourceList },
    hasMultiviewerConnector: hasMultiviewerConnector(selectDevice?.sn),
  };
}

function sendChanges(bridge: ConsoleWorkerBridge, panel: Panel, changed: ReadonlySet<keyof Panel>): void {
  const { show, multiviewers, activation, panelAllLayers, layersNumber, device, sources } = panel;
  // The list of layers is sent as a whole when it is empty, because an activation cannot say that there are no layers
  // any more.
  const isWhole = changed.has('show') || (changed.has('panelAllLayers') && panelAllLayers.length === 0);

  if (isWhole) {
    const saveEnable = toOnOff(isSavingPreset());
    const { activatedScreen } = activation;
    if (activatedScreen) logger.info(`[initDataChange 激活屏幕信息] ${JSON.stringify(activatedScreen)}`);
    const allScreenList = [...show.allScreenList, ...multiviewers];
    bridge.sendDataChangeCommand(Tag.initDataChangeTag, {
      ...{ ...show, saveEnable, allScreenList, panelAllLayers, layersNumber },
    });
  } else if (changed.has('multiviewers')) {
    bridge.sendDataChangeCommand(Tag.mvrModeChangeTag, { allScreenList: multiviewers });
  }
  if (isWhole || changed.has('hasMultiviewerConnector')) {
    const choice = { isSelected13Select8MvrInterface: panel.hasMultiviewerConnector };
    bridge.sendDataChangeCommand(Tag.isSelected13Select8MvrInterfaceTag, choice);
  }
  if (changed.has('sources')) bridge.sendDataChangeCommand(Tag.changeSignalTypeTag, sources);

  const deviceChange = { ...device, sourceList: sources.sourceList };
  if (isWhole || changed.has('activation') || changed.has('panelAllLayers') || changed.has('layersNumber')) {
    const layers = isWhole ? {} : { panelAllLayers, layersNumber };
    bridge.sendDataChangeCommand(Tag.activeScreenTag, { ...activation, ...deviceChange, ...layers });
  } else if (changed.has('device')) {
    bridge.sendDataChangeCommand(Tag.changeDeviceTag, deviceChange);
  }
}
