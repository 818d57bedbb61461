import { Spin } from 'antd';
import { type ReactNode, useEffect, useRef } from 'react';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../../screens/stores/screenStore';
import { useBusyDevices } from './useBusyDevices';
import './busyDeviceMask.css';

interface BusyDeviceMaskProps {
  children: ReactNode;
  snList: readonly string[];
  /** Whether the mask says which devices are busy, and with what. */
  needLoadingIcon?: boolean;
  /** Whether only the selected devices count, as on the page of the screens. */
  isScreenModule?: boolean;
  onOpenChange?(isOpen: boolean): void;
}

/** Covers a panel while none of its devices can be changed. As long as one can, the operator works with that. */
export function BusyDeviceMask({
  children,
  snList,
  needLoadingIcon = true,
  isScreenModule,
  onOpenChange,
}: BusyDeviceMaskProps) {
  const formatMessage = useFormatMessage();
  const selected = useScreenStore(({ selectedDevice }) => selectedDevice);
  const isCounted = (sn: string) => !isScreenModule || selected.length === 0 || selected.includes(sn);
  const busy = useBusyDevices({ snList }).filter(({ deviceSn }) => isCounted(deviceSn));
  const isOpen = busy.length > 0 && busy.length === new Set(snList.filter(isCounted)).size;

  const wasOpen = useRef(false);
  useEffect(() => {
    if (isOpen !== wasOpen.current) onOpenChange?.(isOpen);
    wasOpen.current = isOpen;
  }, [isOpen, onOpenChange]);

  const states = [...new Set(busy.map(({ deviceStatus }) => deviceStatus))];
  const groups = states.map((state) => busy.filter(({ deviceStatus }) => deviceStatus === state));
  return (
    <div className="busy-device-panel">
      <div inert={isOpen}>{children}</div>
      {isOpen && (
        <div className="loading-wrapper-multiple-mask">
          {needLoadingIcon && (
            <>
              <div className="loading-wrapper-multiple-mask-icon">
                <Spin size="large" />
              </div>
              <div className="loading-wrapper-multiple-mask-text" role="status">
                {groups.map((devices) => (
                  <p key={`status_${devices[0]?.deviceStatus}`}>
                    {devices.map(({ deviceName }) => `【${deviceName}】`)}：
                    {formatMessage({ id: devices[0]?.tips ?? 'loading' })}
                  </p>
                ))}
              </div>
            </>
          )}
        </div>
      )}
    </div>
  );
}
