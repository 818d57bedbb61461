import { webcrypto } from 'node:crypto';
import 'fake-indexeddb/auto';
import { vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { DEFAULT_PASSWORD } from '../../../simulator/startSimulator';
import { toastStore } from '../../../web/kit/toast/toast';
import { useDeviceListStore } from '../../../web/veskos/api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../../web/veskos/api/stores/miniControlStore';
import { useProjectDeviceStore } from '../../../web/veskos/api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../web/veskos/api/stores/serviceConnection';
import { startDesk } from '../../../web/veskos/desk/startDesk';
import { useBizModelStore } from '../../../web/veskos/desk/stores/bizModelStore';
import { useConsoleConfigStore } from '../../../web/veskos/desk/stores/consoleConfigStore';
import { forgetDeviceToken } from '../../../web/veskos/device/core/accessToken';
import { deviceManager } from '../../../web/veskos/device/core/DeviceManager';
import { closeProject, findDevices } from '../../../web/veskos/device/project/projectActions';
import { serveReportSocket } from '../../../web/veskos/device/protocol/serveReportSocket';
import { PortMessageType } from '../../../web/veskos/device/protocol/socketMessages';
import { WsWorker } from '../../../web/veskos/device/protocol/WsWorker';
import { startDeviceReports } from '../../../web/veskos/device/reports/startDeviceReports';
import { startRereading } from '../../../web/veskos/device/reread/startRereading';
import { startDevices } from '../../../web/veskos/device/startDevices';
import { serveCommands } from '../../../web/veskos/entry/serveCommands';
import { DEFAULT_LOGIN } from '../../../web/veskos/foundation/config/pageKeys';
import { ROUTES } from '../../../web/veskos/foundation/config/routes';
import { ConfigManage, cfg } from '../../../web/veskos/foundation/config/runtimeConfig';
import { LeverDirection } from '../../../web/veskos/foundation/enums/deskConfig';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { createTagSequence, tagSequence } from '../../../web/veskos/foundation/ids/tagSequence';
import { LocaleId } from '../../../web/veskos/foundation/messages/localeId';
import { createPageStorage, pageStorage, windowStorage } from '../../../web/veskos/foundation/storage/pageStorage';
import { currentRouteAtom } from '../../../web/veskos/foundation/stores/currentRoute';
import { stopAll } from '../../../web/veskos/foundation/utils/stopAll';
import { useEditorStore } from '../../../web/veskos/layers/layerEditorStore';
import { resourceNoticesAtom } from '../../../web/veskos/layers/resourceNotices';
import { startLayers } from '../../../web/veskos/layers/startLayers';
import { presetsAtom } from '../../../web/veskos/scenes/list/presets';
import { closePresetDialog } from '../../../web/veskos/scenes/panel/presetDialog';
import { startPresets } from '../../../web/veskos/scenes/startPresets';
import { startSwitching } from '../../../web/veskos/scenes/switching/startSwitching';
import { tbarDirectionAtom } from '../../../web/veskos/scenes/switching/tbarTravel';
import { startScreens } from '../../../web/veskos/screens/startScreens';
import { useScreenStore } from '../../../web/veskos/screens/stores/screenStore';
import { UnansweredScreenKeys } from '../../../web/veskos/worker/UnansweredScreenKeys';
import { createOtherConsole } from '../otherConsole';
import { MAIN } from '../showBench';
import { bindCause, runFor } from './causes';
import { drawPanels } from './virtualPanels';
import { COMPUTER } from './virtualSeed';
import { SERVICE_URL, startVirtualService, VirtualChannel } from './virtualService';
import { createMessageWay, pass, passUntil, startVirtualTime } from './virtualTime';

// A key that waits in a list, and not for a promise, would go on for whoever wakes it.
const { afterAll } = UnansweredScreenKeys.prototype;
UnansweredScreenKeys.prototype.afterAll = function keepCause(act, tellDropped) {
  afterAll.call(this, bindCause(act), bindCause(tellDropped));
};

/** Goes on from one page to the next, as no id ever comes twice. */
let uuidCount = 0;

/** Keeps the number of the last request for the next page, as a browser does. */
const storage = createPageStorage(() => undefined);

/** Forgets the requests of the page before, as a new page does, and makes all that is random the same each time. */
function fixChance(): void {
  Object.assign(tagSequence, createTagSequence(storage));
  const random = createRandom(1);
  // These are no spies, which would keep every call of a long search.
  Math.random = random;
  vi.stubGlobal('crypto', {
    subtle: webcrypto.subtle,
    randomUUID: () => `00000000-0000-4000-8000-${String(++uuidCount).padStart(12, '0')}`,
    getRandomValues(numbers: Uint32Array) {
      for (let at = 0; at < numbers.length; at++) numbers[at] = random() * 2 ** 32;
      return numbers;
    },
  });
}

const isLoaded = () => {
  const { readiness } = useProjectDeviceStore.getState();
  const { deviceList } = useDeviceListStore.getState();
  return deviceList.length > 0 && deviceList.every(({ sn }) => readiness[sn]?.stage === 'ready');
};
const isSelected = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist[0] === MAIN;
const areDetailsRead = () =>
  presetsAtom.get().length > 0 &&
  presetsAtom.get().every(({ sceneInfoList }) => sceneInfoList.every(({ detail }) => detail));

/**
 * Starts the whole console but most of its views, with a desk and a second console, on a clock of its own. The project
 * may have more devices than the usual ones.
 */
export async function startVirtualPage(others: readonly string[] = []) {
  startVirtualTime();
  fixChance();
  vi.stubGlobal('MessageChannel', VirtualChannel);

  const net = startVirtualService(others);
  const stopConsole = stopAll(startDeviceReports(), startRereading(), startLayers(), startScreens());
  ConfigManage.getInstance().setConfig({ ...cfg, httpURL: SERVICE_URL });
  ConfigManage.getInstance().setInitLang(LocaleId.enUS);
  ConfigManage.getInstance().setPCUUID(COMPUTER);
  DEFAULT_LOGIN.password = btoa(DEFAULT_PASSWORD);
  const toasts: string[] = [];
  const listeners: ((text: string) => void)[] = [(text) => toasts.push(text)];
  const say = (text: string) => {
    for (const listen of listeners) listen(text);
  };
  const stopToasts = stopAll(
    toastStore.subscribe(({ newest }) => newest && say(newest.text)),
    // What the canvas says of a drop that it does not take.
    resourceNoticesAtom.subscribe((notices, before) => {
      for (const one of notices) if (!before.includes(one)) say(one.msg);
    }),
  );
  /** Hears of whatever is said to the operator. */
  const onWords = (listen: (text: string) => void) => void listeners.push(listen);

  let drawnAtMs = 0;
  /** Hands a message of another thread to the page once that is free. What was posted first, it hears first. */
  function whenDrawn(hear: () => void): void {
    const busyMs = drawnAtMs - performance.now();
    if (busyMs > 0) setTimeout(hear, busyMs);
    else hear();
  }
  const wsWorker = new WsWorker('ws://service/vesko/v1/vexhub/ws', (onMessage) => {
    // Reports come in batches, which belong to no single step, unless the lever of the desk has moved.
    const { receive, stop } = serveReportSocket((message) => {
      const reports = message.type === PortMessageType.REPORTS ? message.payload : [];
      const isLever = reports.some(({ tag }) => tag === DeviceReportTag.tBarPositionTag);
      if (isLever) runFor(net.findLeverCause(), () => whenDrawn(() => onMessage(message)));
      else runFor(undefined, () => onMessage(message));
    }, net.createSocket);
    return { post: receive, stop };
  });
  const stopDevices = startDevices(wsWorker);
  await passUntil('the devices are loaded', isLoaded, 60_000);

  const stopDesk = startDesk(wsWorker, (onMessage) => {
    const toPage = createMessageWay((message: Parameters<typeof onMessage>[0]) => whenDrawn(() => onMessage(message)));
    const worker = serveCommands((message) => toPage(structuredClone(message)));
    const toWorker = createMessageWay(worker.receive);
    return { stop: worker.stop, post: (message, ports) => toWorker(structuredClone(message), ports) };
  });
  await passUntil('a screen is selected', isSelected);
  const stopSwitching = startSwitching();
  const stopPresets = startPresets();
  await passUntil('the presets are read', areDetailsRead);
  net.desk.connect();
  await passUntil('the desk is lit', () => net.desk.read().keys.screens.some(({ light }) => light === 'on'));
  currentRouteAtom.set(ROUTES.editor);
  const panels = drawPanels();
  await pass(500);

  /** Keeps the page at drawing for so long. Meanwhile it hears nothing of the desk's keys and lever. */
  function drawFor(ms: number): void {
    drawnAtMs = Math.max(drawnAtMs, performance.now() + ms);
  }

  /** Whether keys of the desk wait for the page, which takes up clicks at once. */
  const isDrawing = () => performance.now() < drawnAtMs;

  async function stop(): Promise<void> {
    panels.stop();
    stopPresets();
    closePresetDialog();
    stopSwitching();
    tbarDirectionAtom.set(LeverDirection.up);
    net.clearFaults();
    wsWorker.stop();
    const found = findDevices();
    await pass(200);
    await found;
    closeProject();
    for (const sn of deviceManager.getDeviceSNList()) {
      forgetDeviceToken(sn);
      deviceManager.removeDevice(sn);
    }
    stopDevices();
    stopToasts();
    stopConsole();
    stopDesk();
    net.stop();
    await pass(100);
    pageStorage.removeItem('vesko:last-project');
    pageStorage.removeItem('screen_order');
    for (const key of ['effectData', 'swap']) windowStorage.removeItem(key);
    for (const store of [
      useDeviceListStore,
      useProjectDeviceStore,
      OrlanMiniControlModel,
      useScreenStore,
      useEditorStore,
      useBizModelStore,
      useConsoleConfigStore,
    ] as (typeof useDeviceListStore)[]) {
      store.setState(store.getInitialState(), true);
    }
    ConfigManage.getInstance().setPCUUID('');
    currentRouteAtom.set('/device');
    serviceConnectionAtom.set({ state: 'connecting' });
  }
  return { ...net, ...createOtherConsole(net.service), wsWorker, panels, toasts, onWords, stop, drawFor, isDrawing };
}
