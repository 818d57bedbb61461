import { memo, useLayoutEffect, useRef, useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { CONDITION_TEXTS } from '../../devices/home/condition/deviceCondition';
import { CONDITION_TONES, StateMark } from '../../devices/home/condition/StateMark';
import { useDeviceCondition } from '../../devices/home/condition/useDeviceCondition';
import { showDevice } from '../../devices/home/list/showDevice';
import { useProjectSnList } from '../../devices/home/list/useProjectSnList';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { ButtonMenu } from '../../foundation/ui/ButtonMenu';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { splitChips, useTroubleCount } from './chipOverflow';

/** A chip with a name of usual length. Longer ones are cut. */
const CHIP_PX = 152;
const MORE_BUTTON_PX = 64;

/** The project's devices with their state: as many as there is room for, and the others behind one button. */
export function DeviceChips() {
  const strip = useRef<HTMLDivElement>(null);
  const [room, setRoom] = useState(1);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setRoom(Math.floor((entry.contentRect.width - MORE_BUTTON_PX) / CHIP_PX));
    });
    if (strip.current) observer.observe(strip.current);
    return () => observer.disconnect();
  }, []);

  const enteredSn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const { shown, hidden } = splitChips(useProjectSnList(), enteredSn, room);
  return (
    <div ref={strip} className="device-chips">
      {shown.map((sn) => (
        <button
          key={sn}
          type="button"
          className="bar-button chip"
          data-device={sn}
          aria-current={sn === enteredSn}
          onClick={() => showDevice(sn)}
        >
          <DeviceLabel sn={sn} />
        </button>
      ))}
      {hidden.length > 0 && <MoreDevices snList={hidden} />}
    </div>
  );
}

function MoreDevices({ snList }: { snList: string[] }) {
  const formatMessage = useFormatMessage();
  const troubled = useTroubleCount(snList);
  const label = formatMessage(
    { id: troubled > 0 ? 'frame-more-devices-troubled' : 'frame-more-devices' },
    { count: snList.length, troubled },
  );
  const items = snList.map((sn) => ({ key: sn, label: <DeviceLabel sn={sn} />, onClick: () => showDevice(sn) }));
  return (
    <ButtonMenu className="more-devices" items={items}>
      <button type="button" id="more-devices" className="bar-button chip" aria-label={label} title={label}>
        {troubled > 0 && <KitIcon type="icon-Warning1" />}+{snList.length}
      </button>
    </ButtonMenu>
  );
}

const DeviceLabel = memo(function DeviceLabel({ sn }: { sn: string }) {
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName);
  const condition = useDeviceCondition(sn);
  const state = useFormatMessage()({ id: CONDITION_TEXTS[condition] });
  return (
    <span className="device-label" title={`${name}: ${state}`}>
      <StateMark tone={CONDITION_TONES[condition]}>{name}</StateMark>
      {/* A lost connection has a notice of its own. */}
      {condition !== 'online' && condition !== 'unknown' && <span className="quiet ellipsis">{state}</span>}
    </span>
  );
});
