import 'fake-indexeddb/auto';
import { expect, onTestFinished } from 'vitest';
import { WebSocket } from 'ws';
import { DEFAULT_PASSWORD, type Simulator } from '../../simulator/startSimulator';
import { toastStore } from '../../web/kit/toast/toast';
import { useDeviceListStore } from '../../web/veskos/api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../web/veskos/api/stores/miniControlStore';
import { useProjectDeviceStore } from '../../web/veskos/api/stores/projectDevices';
import { serviceConnectionAtom } from '../../web/veskos/api/stores/serviceConnection';
import { forgetDeviceToken } from '../../web/veskos/device/core/accessToken';
import { deviceManager } from '../../web/veskos/device/core/DeviceManager';
import { closeProject, findDevices } from '../../web/veskos/device/project/projectActions';
import type { Socket } from '../../web/veskos/device/protocol/ReportSocket';
import { serveReportSocket } from '../../web/veskos/device/protocol/serveReportSocket';
import { WsWorker } from '../../web/veskos/device/protocol/WsWorker';
import { startDevices } from '../../web/veskos/device/startDevices';
import { DEFAULT_LOGIN } from '../../web/veskos/foundation/config/pageKeys';
import { ConfigManage, cfg } from '../../web/veskos/foundation/config/runtimeConfig';
import { LocaleId } from '../../web/veskos/foundation/messages/localeId';
import { pageStorage } from '../../web/veskos/foundation/storage/pageStorage';
import { claimRun, simulate } from './isolatedRun';

export interface LivePageOptions {
  /** Runs before the page connects, for faults of the first load and for listeners that need the greeting. */
  prepare?(simulator: Simulator): void;
  /** Whether to wait until the devices are loaded, as by default. */
  waits?: boolean;
  extraDevices?: number;
  /** The folder that keeps what the devices hold, for a service that is to come back. */
  dataFolder?: string;
}

export const readStages = () => {
  const { readiness } = useProjectDeviceStore.getState();
  const { deviceList } = useDeviceListStore.getState();
  return Object.fromEntries(deviceList.map(({ sn }) => [sn, readiness[sn]?.stage ?? 'waiting']));
};

/** Waits until the page has read its devices. In a new process on a busy machine that takes long. */
export const untilLoaded = () =>
  expect.poll(() => [...new Set(Object.values(readStages()))], { timeout: 30_000 }).toEqual(['ready']);

/** Starts the page's whole device layer in this process, with the first project of a fresh simulator open. */
export async function startLivePage({ prepare, waits = true, ...options }: LivePageOptions = {}) {
  const run = await claimRun();
  const simulator = await simulate(run, options);
  ConfigManage.getInstance().setConfig({ ...cfg, httpURL: simulator.httpUrl });
  ConfigManage.getInstance().setInitLang(LocaleId.enUS);
  DEFAULT_LOGIN.password = btoa(DEFAULT_PASSWORD);
  const toasts: string[] = [];
  onTestFinished(toastStore.subscribe(({ newest }) => newest && toasts.push(newest.text)));

  const wsWorker = new WsWorker(`${simulator.httpUrl.replace('http', 'ws')}/vesko/v1/vexhub/ws`, (onMessage) => {
    const { receive, stop } = serveReportSocket(onMessage, (url) => new WebSocket(url) as unknown as Socket);
    return { post: receive, stop };
  });
  const stop = startDevices(wsWorker);
  onTestFinished(async () => {
    wsWorker.stop();
    await findDevices();
    closeProject();
    for (const sn of deviceManager.getDeviceSNList()) {
      forgetDeviceToken(sn);
      deviceManager.removeDevice(sn);
    }
    stop();
    pageStorage.removeItem('vesko:last-project');
    useDeviceListStore.setState(useDeviceListStore.getInitialState());
    useProjectDeviceStore.setState(useProjectDeviceStore.getInitialState());
    OrlanMiniControlModel.setState(OrlanMiniControlModel.getInitialState());
    serviceConnectionAtom.set({ state: 'connecting' });
  });

  prepare?.(simulator);
  if (waits) await untilLoaded();
  return { run, simulator, service: simulator.service, wsWorker, toasts };
}
