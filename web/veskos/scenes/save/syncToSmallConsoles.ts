// What the small consoles learn of a preset that was saved here.
import { isSuccess } from '../../api/client/serviceReply';
import { postVideoStationDataSync } from '../../api/endpoints/videoStation';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { ModelId } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { reduceOrlanMiniFeature } from '../../worker/reduceOrlanMiniFeature';
import type { PresetCreateData } from './presetCreateParams';

type SavedShares = readonly { sn: string; data: PresetCreateData }[];

/** Those that work a switcher for this computer, as far as their addresses are known. */
export function boundMiniDevicesOf(switcherSn: string) {
  const { miniBindingConfigMap } = OrlanMiniControlModel.getState();
  return useDeviceListStore.getState().allDeviceList.filter(({ sn, modelId, ip, port, protocol }) => {
    const { switcherBinding, pcBinding } = miniBindingConfigMap[sn] ?? {};
    const isBound = switcherSn !== '' && switcherBinding?.deviceSn === switcherSn && pcBinding?.bindingStatus;
    return modelId === ModelId.OrlanMini && isBound && ip && port && protocol;
  });
}

export const listMiniSyncTargets = (switcherSns: readonly string[]) =>
  switcherSns.filter(Boolean).flatMap((deviceSn) => {
    const minis = boundMiniDevicesOf(deviceSn);
    if (minis.length === 0) logger.warn(`[dataSync] 切换器设备 ${deviceSn} 没有绑定的mini设备，跳过同步`);
    return minis.map((miniDevice) => ({ deviceSn, miniDevice }));
  });

/** How one switcher has saved the preset. Nothing when it has no part in it. */
export const buildScenePresetAddMiniSyncPayload = (sn: string, shares: SavedShares): PresetCreateData | null =>
  shares.find((share) => share.sn === sn)?.data ?? null;

/** A console saves presets by itself, and is to do so by the choices that were made here last. Ends when all have answered. */
export async function syncToBoundMiniDevices(shares: SavedShares): Promise<void> {
  if (shares.length === 0 || serviceConnectionAtom.get().state !== 'connected') return;
  const targets = listMiniSyncTargets(shares.map(({ sn }) => sn));
  await Promise.all(
    targets.map(async ({ deviceSn, miniDevice: { sn } }) => {
      const data = buildScenePresetAddMiniSyncPayload(deviceSn, shares);
      const canSave = reduceOrlanMiniFeature(readDeviceXml(sn))?.SaveSceneSync?.Support === OnOff.on;
      if (!data || !canSave) return;
      const uuid = OrlanMiniControlModel.getState().miniBindingConfigMap[sn]?.pcBinding?.uuid ?? '';
      const reply = await postVideoStationDataSync({ sn, uuid, data }, { sn });
      if (!isSuccess(reply)) logger.warn('[dataSync] 同步失败', sn, reply);
    }),
  );
}
