/*
 * Shows the project's devices as chips of equal width and gathers those that do not fit in a menu.
 * The measured width of the strip gives the number of places, splitChips deals out the serial
 * numbers, and the signs are then looked up for each side. A click in either place goes to
 * showDevice. The entered device is passed along so that it keeps a visible chip.
 */
import { memo, useLayoutEffect, useRef, useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { StateMark } from '../../../kit/controls/smallControls';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { type DeviceSign, isInTrouble, useDeviceSigns } from '../../devices/home/condition/deviceSign';
import { showDevice } from '../../devices/home/list/showDevice';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { splitChips } from './chipOverflow';

/**
 * The width of a chip with the gap beside it. All chips are equally wide whatever they say, so that none moves from
 * under the pointer.
 */
const CHIP_PX = 152;
/**
 * Taken off the width before the places are counted, but only when some device has to go behind
 * the button.
 */
const MORE_BUTTON_PX = 64;

/** The project's devices with their state: as many as there is room for, and the others behind one button. */
export function DeviceChips() {
  const strip = useRef<HTMLDivElement>(null);
  const [widthPx, setWidthPx] = useState(0);
  // The observer also reports once when observation starts, which supplies the first width. Until
  // then the width is 0.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setWidthPx(entry.contentRect.width);
    });
    if (strip.current) observer.observe(strip.current);
    return () => observer.disconnect();
  }, []);

  const signs = useDeviceSigns();
  // Five devices need 5 * 152 = 760 px. A strip of 800 px holds them all. At 700 px the button's
  // 64 px come off first, and 636 / 152 leaves 4 places.
  const isRoomForAll = signs.length * CHIP_PX <= widthPx;
  // This can fall below zero: with devices and a width of 0 it gives -1. splitChips raises it to
  // one place.
  const room = Math.floor((widthPx - (isRoomForAll ? 0 : MORE_BUTTON_PX)) / CHIP_PX);
  const enteredSn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const places = splitChips(
    signs.map(({ sn }) => sn),
    enteredSn,
    room,
  );
  // Filters the signs rather than mapping the serial numbers, so the chips keep the order of the
  // signs.
  const listSigns = (snList: readonly string[]) => signs.filter(({ sn }) => snList.includes(sn));
  return (
    <div ref={strip} className="device-chips" data-one-tab-stop>
      {listSigns(places.shown).map((sign) => (
        <button
          key={sign.sn}
          type="button"
          className="bar-button chip"
          data-device={sign.sn}
          data-tone={sign.tone}
          aria-current={sign.sn === enteredSn}
          onClick={() => showDevice(sign.sn)}
        >
          <DeviceLabel {...sign} />
        </button>
      ))}
      {places.hidden.length > 0 && <MoreDevices signs={listSigns(places.hidden)} />}
    </div>
  );
}

function MoreDevices({ signs }: { signs: readonly DeviceSign[] }) {
  const formatMessage = useFormatMessage();
  // One troubled device behind the button is enough to change its label and tone and to add the
  // warning icon, so trouble shows without opening the menu.
  const troubled = signs.filter(isInTrouble).length;
  const label = formatMessage(
    { id: troubled > 0 ? 'frame-more-devices-troubled' : 'frame-more-devices' },
    { count: signs.length, troubled },
  );
  const items = signs.map((sign) => ({
    key: sign.sn,
    label: <DeviceLabel {...sign} />,
    onClick: () => showDevice(sign.sn),
  }));
  return (
    <PopupMenu className="more-devices" items={items}>
      <button
        type="button"
        id="more-devices"
        className="bar-button chip"
        data-tone={troubled > 0 ? 'attention' : undefined}
        aria-label={label}
        title={label}
      >
        {troubled > 0 && <KitIcon type="icon-Warning1" />}+{signs.length}
      </button>
    </PopupMenu>
  );
}

/**
 * The sign is spread into props, so memo compares its fields one by one. A new sign object with
 * equal values does not draw the label again.
 */
const DeviceLabel = memo(function DeviceLabel({ name, tone, text, title }: DeviceSign) {
  return (
    <span className="device-label" title={title}>
      <StateMark tone={tone}>{name}</StateMark>
      {text && <span className="cause ellipsis">{text}</span>}
    </span>
  );
});
