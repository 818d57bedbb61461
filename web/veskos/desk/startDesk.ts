import { toast } from '../../kit/toast/toast';
import type { WsWorker } from '../device/protocol/WsWorker';
import { withBody } from '../device/reports/readReport';
import { deviceReportBus, listenToReports } from '../device/reports/reportBus';
import { ConfigManage, cfg, getHttpBaseUrl, SOURCE_ID } from '../foundation/config/runtimeConfig';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { tagSequence } from '../foundation/ids/tagSequence';
import { formatMessage } from '../foundation/messages/lookup';
import { readDeviceLayerList } from '../foundation/stores/readDeviceSections';
import { stopAll } from '../foundation/utils/stopAll';
import { CUT_REPORT } from '../scenes/switching/followTakes';
import type { DeletedLayers } from '../sync/dataChangeCommands';
import { COMMAND_REPORT_TAGS } from '../worker/ConsoleWorker';
import { ConsoleWorkerBridge, type StartCommandThread } from '../worker/ConsoleWorkerBridge';
import { WorkerMessageType } from '../worker/protocol';
import { guardLevers } from './calibration/guardLevers';
import { followCompanionConsoleState, followConfiguredState } from './companion/companionConsole';
import { followSettingWindow } from './companion/companionKey';
import { feedCompanionWindow } from './companion/companionShell';
import { feedBusinessData } from './feeders/followBusinessData';
import { followDeskTBar } from './followDeskTBar';
import { followSourceTab } from './followSourceTab';
import { handleWorkerMessages } from './handleWorkerMessages';
import { keepSwitchSettings } from './keepSwitchSettings';
import { reviveKeys } from './keyboard/keyActions';
import { serveLayerKeys } from './layerKeys/serveLayerKeys';
import { forgetDesk, lightDesk } from './lightDesk';
import { mirrorDescriptions } from './mirror/mirrorDescriptions';
import { mirrorDevices } from './mirror/mirrorDevices';
import { mirrorEditor } from './mirror/mirrorEditor';
import { forwardMiniBindingConfigMap } from './mirror/mirrorMiniBindings';
import { mirrorMiniPositions } from './mirror/mirrorMiniPositions';
import { mirrorPage } from './mirror/mirrorPage';
import { mirrorPresets } from './mirror/mirrorPresets';
import { mirrorProject } from './mirror/mirrorProject';
import { followKeySkin } from './panel/useKeySkin';
import { serveBackupKeys } from './serveBackupKeys';
import { serveKnobs } from './serveKnobs';
import { servePresetKeys } from './servePresetKeys';
import { serveScreenKeys } from './serveScreenKeys';
import { feedDeskWindow } from './windows/feedDeskWindow';
import { syncXmlCache } from './windows/syncXmlCache';
import { writeWorkerLog } from './writeWorkerLog';

/**
 * Keeps the desk served for as long as the page runs. When a worker that its keys pass through has died, the operator
 * is told, and the command worker starts anew with all that the page knows. Gives the function that ends it.
 */
export function startDesk(wsWorker: WsWorker, startThread: StartCommandThread): () => void {
  let stop = serveDesk(wsWorker, startThread, restart);
  function restart(): void {
    stop();
    stop = serveDesk(wsWorker, startThread, restart);
    toast.warning(formatMessage({ id: 'desk-restarted' }));
  }
  return stopAll(
    forgetDesk,
    () => stop(),
    keepSwitchSettings(),
    followDeskTBar(),
    followSourceTab(),
    followKeySkin(),
    feedDeskWindow(),
    guardLevers(),
    reviveKeys(),
    feedBusinessData(),
    feedCompanionWindow(),
    followSettingWindow(),
    followCompanionConsoleState(),
    followConfiguredState(),
    syncXmlCache(),
    wsWorker.on('THREAD_RESTART', restart),
  );
}

/** Has the desk light its lock key while its panel is locked. */
const forwardPanelLock = (bridge: ConsoleWorkerBridge) =>
  deviceReportBus.on('lock-panel', (lock) => bridge.sendDataChangeCommand(DataChangeCommandTag.lockPanelTag, lock));

/**
 * Has layers and presets taken off their keys, before others get their ids: those that were deleted, replaced or cut, and
 * layers that a reading finds gone, as after a lost answer.
 */
function freeKeys(bridge: ConsoleWorkerBridge): () => void {
  const forward = (deleted: DeletedLayers) =>
    bridge.sendDataChangeCommand(DataChangeCommandTag.deletedLayersTag, deleted);
  return stopAll(
    deviceReportBus.on('layers-deleted', forward),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) => {
      const there = new Set(readDeviceLayerList(sn).map(({ layerId }) => layerId));
      const ids = shownLayers.flatMap(({ layerId }) => (there.has(layerId) ? [] : layerId));
      if (ids.length > 0) forward({ sn, ids });
    }),
    deviceReportBus.on('presets-deleted', (serials) =>
      bridge.sendDataChangeCommand(DataChangeCommandTag.deletedPresetsTag, serials),
    ),
    listenToReports({
      [DeviceReportTag.vexhubLayerCutTag]: withBody(CUT_REPORT, (screens, sn) => {
        const guids = screens.map(({ screenGuid }) => screenGuid);
        bridge.sendDataChangeCommand(DataChangeCommandTag.layersCutTag, { sn, guids });
      }),
    }),
  );
}

const shareRequestNumbers = (bridge: ConsoleWorkerBridge) =>
  tagSequence.follow((payload) => bridge.post({ type: WorkerMessageType.RequestNumbered, payload }));

function serveDesk(wsWorker: WsWorker, startThread: StartCommandThread, onDeath: () => void): () => void {
  // The account is left out, because the worker uses the devices' tokens.
  const config = { ...cfg, ...ConfigManage.getCfg(), defaultLogin: { username: '', password: '' } };
  const bridge = new ConsoleWorkerBridge(
    startThread,
    {
      sourceId: SOURCE_ID,
      cfg: config,
      baseURL: `${getHttpBaseUrl()}/vesko/v1/`,
      runtime: config.runtime,
    },
    wsWorker.openReportPort(COMMAND_REPORT_TAGS),
    onDeath,
  );
  const editor = mirrorEditor(bridge);

  return stopAll(
    () => bridge.stop(),
    editor.stop,
    writeWorkerLog(bridge),
    shareRequestNumbers(bridge),
    mirrorProject(bridge),
    mirrorPage(bridge),
    mirrorDevices(bridge),
    mirrorPresets(bridge),
    mirrorDescriptions(bridge),
    forwardMiniBindingConfigMap(bridge),
    mirrorMiniPositions(bridge),
    handleWorkerMessages(bridge, editor.flush),
    serveScreenKeys(bridge, editor.flush),
    serveLayerKeys(bridge),
    servePresetKeys(bridge),
    serveBackupKeys(bridge),
    serveKnobs(bridge),
    lightDesk(bridge),
    forwardPanelLock(bridge),
    freeKeys(bridge),
  );
}
