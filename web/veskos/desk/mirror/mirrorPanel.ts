import { COMMON_THROTTLE_INTERVAL, rateLimit } from '../../../common/rateLimit';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { listAwaitedDevices } from '../../device/core/awaitedDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { pictureImportsAtom } from '../../device/pictures/pictureAddress';
import { deviceReportBus } from '../../device/reports/reportBus';
import { BizDataTag, DataChangeCommandTag } from '../../foundation/enums/messages';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import { SWITCHER_MODELS } from '../../foundation/tables/modelLists';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { useScreenStore } from '../../screens/stores/screenStore';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import type { PanelModel } from '../../worker/modelTypes';
import { WorkerMessageType } from '../../worker/protocol';
import { hasMultiviewerConnector } from '../feeders/panelSources';
import { LISTS_ON_KEYS, readPanelLayers, readPanelSources } from '../feeders/readPanel';
import { numberLayers } from '../layerKeys/layersOnDesk';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { takeChangedFields } from './sendChanges';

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

/**
 * Sends what only the keys show. It comes a little later than the rest, since it costs more and no press waits for it.
 * Gives the function that ends it.
 */
export function mirrorPanel(bridge: ConsoleWorkerBridge): () => void {
  let sent: Partial<PanelModel> = {};
  let isLoading = true;
  const patience = setTimeout(() => {
    isLoading = false;
    send();
  }, LOADING_PATIENCE_MS);

  function send(): void {
    if (!useDeviceListStore.getState().deviceList.some(({ modelId }) => SWITCHER_MODELS.includes(modelId))) {
      if (sent.signalType) bridge.sendDataChangeCommand(DataChangeCommandTag.clearPanelBusinessTag, undefined);
      sent = {};
      return;
    }
    const loadingSnList = listAwaitedDevices(LISTS_ON_KEYS);
    isLoading &&= loadingSnList.length > 0;
    const changed = takeChangedFields(sent, { isLoading, loadingSnList, ...readPanel() });
    if (!changed) return;
    const { activatedScreen } = changed;
    if (activatedScreen) logger.info(`[initDataChange 激活屏幕信息] ${JSON.stringify(activatedScreen)}`);
    bridge.sendBizData(BizDataTag.panelModel, changed);
  }
  send();

  const sendSoon = rateLimit(send, COMMON_THROTTLE_INTERVAL, { leading: false });
  const request = () => sendSoon();
  function sendLayersAgain(): void {
    delete sent.panelAllLayers;
    request();
  }
  return stopAll(
    sendSoon.cancel,
    // The worker is told of the layer that a key selects by itself. A click may follow at once.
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

function readPanel(): Omit<PanelModel, 'isLoading' | 'loadingSnList'> {
  const { signalType, sourceList, selectDevice } = readPanelSources();
  const panelAllLayers = readPanelLayers();
  return {
    orderData: useScreenStore.getState().screenOrderData,
    activatedScreen: useEditorStore.getState().activatedScreen,
    panelAllLayers,
    layersNumber: numberLayers(panelAllLayers),
    selectDevice,
    signalType,
    sourceList,
    isSelected13Select8MvrInterface: hasMultiviewerConnector(selectDevice?.sn),
  };
}
