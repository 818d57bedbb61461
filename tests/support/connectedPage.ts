import { onTestFinished } from 'vitest';
import { getToken } from '../../simulator/model/nodes/login';
import { toastStore } from '../../web/kit/toast/toast';
import { ConfigManage, cfg } from '../../web/veskos/foundation/config/runtimeConfig';
import { type KnownDevice, registerDeviceDirectory } from '../../web/veskos/foundation/instances/currentDevice';
import { LocaleId } from '../../web/veskos/foundation/messages/localeId';
import { claimRun, simulate } from './isolatedRun';

/** Starts the page's request layer in this process. It has logged in to every device, and entered the first. */
export async function connectPage() {
  const simulator = await simulate(await claimRun());
  ConfigManage.getInstance().setConfig({ ...cfg, httpURL: simulator.httpUrl });
  ConfigManage.getInstance().setInitLang(LocaleId.enUS);

  const devices = Object.values(simulator.service.state.devices).map(({ baseInfo }) => ({
    ...baseInfo,
    token: getToken(baseInfo.sn),
  }));
  const toasts: string[] = [];
  onTestFinished(toastStore.subscribe(({ newest }) => newest && toasts.push(newest.text)));
  onTestFinished(
    registerDeviceDirectory({
      getCurrentDevice: () => devices[0],
      listDevices: () => devices,
      getDeviceToken: async (sn) => getToken(sn),
    }),
  );

  function target(sn: string): KnownDevice {
    const found = devices.find((device) => device.sn === sn);
    if (!found) throw new Error(`There is no device ${sn}.`);
    return found;
  }
  return { simulator, service: simulator.service, target, toasts };
}
