// What the small consoles learn of a preset that was saved here.
import { tellNewest } from '../../../common/tellNewest';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { postVideoStationDataSync } from '../../api/endpoints/videoStation';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { ownedBy } from '../../api/stores/owners';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { ModelId } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { reduceOrlanMiniFeature } from '../../worker/reduceOrlanMiniFeature';
import type { PresetCreateData } from './presetCreateParams';

/** The small consoles that work this switcher for this computer, as far as their addresses are known. */
function boundMiniDevicesOf(switcherSn: string) {
  const { miniBindingConfigMap } = OrlanMiniControlModel.getState();
  return useDeviceListStore.getState().allDeviceList.filter(({ sn, modelId, ip, port, protocol }) => {
    const { switcherBinding, pcBinding } = miniBindingConfigMap[sn] ?? {};
    const isBound = switcherBinding?.deviceSn === switcherSn && pcBinding?.bindingStatus;
    return modelId === ModelId.OrlanMini && isBound && ip && port && protocol;
  });
}

/** What each small console was to learn last, by its serial number. */
const newest = ownedBy('project', new Map<string, PresetCreateData>());

/**
 * Tells the small consoles with which choices a preset was saved here, because they save presets by themselves and are
 * to do so in the same way. Ends when all have answered.
 */
export async function syncToBoundMiniDevices(shares: readonly { sn: string; data: PresetCreateData }[]): Promise<void> {
  if (shares.length === 0 || serviceConnectionAtom.get().state !== 'connected') return;
  await Promise.all(
    shares.flatMap(({ sn: switcherSn, data }) => {
      const consoles = boundMiniDevicesOf(switcherSn);
      if (consoles.length === 0) logger.warn(`[dataSync] 切换器设备 ${switcherSn} 没有绑定的mini设备，跳过同步`);
      return consoles.filter(canSave).map(({ sn }) => {
        newest.set(sn, data);
        return tellConsole(sn);
      });
    }),
  );
}

const canSave = ({ sn }: { sn: string }) =>
  reduceOrlanMiniFeature(readDeviceXml(sn))?.SaveSceneSync?.Support === OnOff.on;

const tellConsole = tellNewest(async (sn) => {
  const data = newest.get(sn);
  if (!data) return;
  const isStillMeant = () => newest.get(sn) === data;
  const uuid = OrlanMiniControlModel.getState().miniBindingConfigMap[sn]?.pcBinding?.uuid ?? '';
  const request = () => postVideoStationDataSync({ sn, uuid, data }, { sn });
  const failure = await repeatChange(request, { isStillMeant, untilTaken: true });
  // The console goes on saving by older choices, and nobody would know.
  if (failure && isStillMeant()) tellRefusal(sn, failure);
});
