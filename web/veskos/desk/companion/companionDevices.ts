// The switchers on which the companion plug-in can run, and their order in the manager.
import { isSuccess } from '../../api/client/serviceReply';
import { fetchDeviceConfigFiles } from '../../api/endpoints/nodeSettings';
import type { PluginDevice } from '../../api/endpoints/plugins';
import { getDeviceModelDisplayName } from '../../api/stores/deviceModelName';
import { saveDeviceXmlCache } from '../../device/utils/xml/cache';
import { xmlCousumeCur } from '../../device/utils/xml/XmlUtils';
import { PluginKind } from '../../foundation/enums/plugins';
import { OnOff } from '../../foundation/enums/screen';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { logger } from '../../foundation/logging/logger';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { PlugInDevice } from '../stores/plugInModel';
import { adoptDescriptions } from '../windows/adoptDescriptions';

/** A device with the state of its plug-in. `isStart` is a `PluginState`, or `PluginRunState.starting`. */
export type CompanionDevice = PlugInDevice & Pick<PluginDevice, 'hasPlugIn' | 'isStart' | 'progressStatus'>;

/** Keeps the devices whose description offers this plug-in. Of several plug-ins the first one counts. */
export async function filterCompanionDevices<Device extends PlugInDevice>(
  devices: readonly Device[],
): Promise<Device[]> {
  const offers = await Promise.all(
    devices.map(async ({ sn, isVirtual }) => {
      if (isVirtual) return false;
      const plugIns = (await xmlCousumeCur.getCurDevice(sn))?.feature()?.child('Features.ThirdPlugins');
      const plugIn = plugIns?.list('ThirdPlugin')[0];
      const isOpen = [plugIns, plugIn].every((one) => one?.supports() && one.number('Editable') === OnOff.on);
      return isOpen && plugIn?.number('Type') === PluginKind.companion;
    }),
  );
  return devices.filter((_, index) => offers[index]);
}

/** The series of devices in the order in which the manager lists them. Others are left out. */
const SERIES = ['Tavik', 'Morv', 'Selm', 'Fyrn'];
const NUMBERED_SERIES = ['Selm', 'Fyrn'];

export function orderCompanionDevices<Device extends PlugInDevice>(devices: readonly Device[]): Device[] {
  const ranked = devices.flatMap((device) => {
    // Its owner may have given the model another name, which tells no series.
    const name = getDeviceModelDisplayName(device, []);
    const series = /^[A-Za-z]*/.exec(name)?.[0] ?? '';
    const place = SERIES.indexOf(series);
    const number = NUMBERED_SERIES.includes(series) ? Number(/\d+/.exec(name)?.[0] ?? 0) : 0;
    return place < 0 ? [] : { device, place, number };
  });
  return ranked.sort((a, b) => a.place - b.place || b.number - a.number).map(({ device }) => device);
}

/** Fetches the descriptions that no page of the console has stored. A device that gives none holds up no other. */
export async function prefetchDeviceXml(devices: readonly PlugInDevice[]): Promise<void> {
  const snList = devices.flatMap(({ sn }) => sn || []);
  await adoptDescriptions(snList).catch((error) =>
    logger.warn('[Companion] the stored descriptions cannot be read', error),
  );
  await Promise.all(
    devices.map(async ({ sn, nodeId }) => {
      if (!sn || readDeviceXml(sn)) return;
      try {
        await deviceDirectory.getDeviceToken(sn);
        const reply = await fetchDeviceConfigFiles({ sn }, nodeId ?? 0);
        if (!isSuccess(reply) || !reply.data) return void logger.warn(`[Companion] 预拉取 XML 返回异常 SN=${sn}`);
        await saveDeviceXmlCache(sn, reply.data);
        await adoptDescriptions([sn]);
      } catch (error) {
        logger.warn(`[Companion] 预拉取 XML 失败 SN=${sn}`, error);
      }
    }),
  );
}
