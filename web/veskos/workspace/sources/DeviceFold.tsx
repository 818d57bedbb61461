import type { ReactNode } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

interface DeviceFoldProps {
  sn: string;
  /** Stands in place of the name inside another fold of the device. */
  titleId?: MessageId;
  isOpen: boolean;
  onToggle(): void;
  /** Tools beside the name, which are there while the device can be worked with. */
  tools?: ReactNode;
  /** A notice that stays in view whatever the device does, and also when the rest is folded away. */
  notice?: ReactNode;
  /** Why what is inside cannot be changed now. It can still be put on a screen. */
  busyTip?: string;
  /** Draws what is inside. `obstacle` says why the device cannot be worked with now. */
  children(obstacle: string | undefined): ReactNode;
}

/** What one device offers, under its name. It can be folded away. */
export function DeviceFold({ sn, titleId, isOpen, onToggle, tools, notice, busyTip, children }: DeviceFoldProps) {
  const formatMessage = useFormatMessage();
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName ?? sn);
  const obstacleId = useDeviceObstacle(sn, 'edit');
  const obstacle = obstacleId && formatMessage({ id: obstacleId });
  const tip = obstacle ?? busyTip;

  const title = titleId ? formatMessage({ id: titleId }) : name;
  return (
    <section className="device-sources" data-device={sn} aria-label={title}>
      <header>
        <button type="button" className="source-device-item" aria-expanded={isOpen} title={title} onClick={onToggle}>
          <KitIcon type={isOpen ? 'icon-arrow-down-s-line' : 'icon-arrow-right-s-line'} />
          {!titleId && <KitIcon type="icon-shebeiicon" />}
          <span>{title}</span>
        </button>
        {/* What holds the whole device is told once, beside its name. */}
        {tip ? !(titleId && obstacle) && <span className="obstacle">{tip}</span> : isOpen && tools}
      </header>
      {notice}
      {isOpen && children(obstacle)}
    </section>
  );
}
