import { type MouseEvent, useRef } from 'react';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { getDeviceModelDisplayName } from '../../api/stores/deviceModelName';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { PluginPowerOption, PluginRunState, PluginUpgradeState } from '../../foundation/enums/plugins';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { plugInModel } from '../stores/plugInModel';
import type { CompanionDevice } from './companionDevices';
import { startOrExitPlugin } from './pluginManager';

/** Clicks within this time count as one choice, which is that of the last click. */
const CLICKS_SETTLE_MS = 300;

/**
 * Starts or ends a plug-in, however often the control is clicked. A choice also counts when the control is gone by then,
 * as when the operator goes on to the next device at once.
 */
export function useSettledPower(sn: string) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  return (option: PluginPowerOption) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => void startOrExitPlugin({ sn, option }), CLICKS_SETTLE_MS);
  };
}

/** A device in the list of the manager, with the switch of its plug-in. */
export function CompanionDeviceItem({ device, isEditing }: { device: CompanionDevice; isEditing: boolean }) {
  const formatMessage = useFormatMessage();
  const { sn, deviceName, ip, online, hasPlugIn, isStart } = device;
  const isUpgrading = useStore(plugInModel, ({ plugInUpgradeResult }) =>
    plugInUpgradeResult.some((entry) => entry.sn === sn && entry.result === PluginUpgradeState.upgrade),
  );
  const setPower = useSettledPower(sn);
  const isOnline = online === DeviceOnlineState.online;
  const name = isOnline ? deviceName : formatMessage({ id: 'offline' });
  const model = getDeviceModelDisplayName(device);
  const isOff = isStart === PluginRunState.end;

  function press(event: MouseEvent): void {
    event.stopPropagation();
    plugInModel.getState().setRefreshTime(Date.now());
    setPower(isOff ? PluginPowerOption.start : PluginPowerOption.exit);
  }
  return (
    <div className="companion-device" data-device={sn}>
      <span className="status-dot" data-online={isOnline} />
      <span className="names">
        <span className="ellipsis" title={deviceName}>
          {name}
        </span>
        <small className="ellipsis">{[ip, model].filter(Boolean).join(' · ')}</small>
      </span>
      {isUpgrading && <small className="quiet">{formatMessage({ id: 'device-upgrading' })}</small>}
      {!isUpgrading && !isEditing && hasPlugIn && isOnline && (
        <KitButton size="small" data-power={isOff ? 'start' : 'exit'} onClick={press}>
          {formatMessage({ id: isOff ? 'default-start-btn-text' : 'companion-disable' })}
        </KitButton>
      )}
    </div>
  );
}
