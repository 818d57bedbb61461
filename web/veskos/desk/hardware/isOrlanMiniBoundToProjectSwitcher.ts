import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';

/** Whether the small console works for this computer, and on a switcher of the open project. */
export function isOrlanMiniBoundToProjectSwitcher(sn: string | undefined): boolean {
  const { switcherBinding, pcBinding } = (sn && OrlanMiniControlModel.getState().miniBindingConfigMap[sn]) || {};
  if (!switcherBinding?.deviceSn || !pcBinding?.bindingStatus) return false;
  return useDeviceListStore.getState().deviceList.some((device) => device.sn === switcherBinding.deviceSn);
}
