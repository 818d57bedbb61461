/*
 * Offers the model of the desk and, for the small console, the device as well. A pick by the
 * operator is wrapped in a function and handed to `leave`, which decides when or whether it runs,
 * so the fields show what the stores hold and not what was clicked. The switch itself, with the
 * clearing of the old desk, happens in chooseDesk.
 */
import { Select } from 'antd';
import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CONSOLE_TYPE_DISPLAY_NAMES, VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CONFIGURED_TYPES, chooseConsoleType, switchOrlanMiniDevice } from './chooseDesk';

/** The choice of the desk that is laid out. A hardware console lays out its own. */
export function DeskConfigHeader({ leave }: { leave(go: () => void): void }) {
  const formatMessage = useFormatMessage();
  const consoleType = useConsoleConfigStore((state) => state.consoleType);
  // The hooks stand above this return because React needs them in the same order on each render.
  // Without an expanded configuration nothing is shown either.
  if (!ConfigManage.getExpandCfg()?.IsNormalScreen) return null;
  return (
    <>
      <div className="desk-choice">
        <label htmlFor="desk-model">{formatMessage({ id: 'console-type' })}</label>
        <Select
          id="desk-model"
          value={consoleType}
          options={CONFIGURED_TYPES.map((value) => ({ value, label: CONSOLE_TYPE_DISPLAY_NAMES[value] }))}
          onChange={(next) => leave(() => chooseConsoleType(next))}
        />
      </div>
      {consoleType === ConsoleType.orlanmini && <SmallConsoleChoice leave={leave} />}
    </>
  );
}

function SmallConsoleChoice({ leave }: { leave(go: () => void): void }) {
  const formatMessage = useFormatMessage();
  const selected = useConsoleConfigStore(({ orlanminiSelectedSn }) => orlanminiSelectedSn);
  // `filter` gives a new array on each call, which would count as a change every time.
  // `useShallow` keeps the former array while it holds the same devices. Those without an `ip` are
  // left out, as it is their label.
  const devices = useBizModelStore(useShallow((state) => state.orlanminiDeviceList.filter(({ ip }) => ip)));
  // Without a small console, the layout can be made on one that is only played.
  const offered = devices.length > 0 ? devices : [VIRTUAL_ORLANMINI_DEVICE];
  const [first] = devices;
  // With nothing selected, the first real device is opened by itself, also when it turns up later.
  // `first` comes from `devices` and not from `offered`, so the virtual one is opened only by the
  // operator, and that choice then stays.
  useEffect(() => {
    if (!selected && first) switchOrlanMiniDevice(first.sn);
  }, [selected, first]);

  return (
    <>
      <div className="desk-choice">
        <label htmlFor="desk-device">{formatMessage({ id: 'device-ip' })}</label>
        <Select
          id="desk-device"
          placeholder={formatMessage({ id: 'please-select' })}
          // Without any value, the field would go on showing a desk that was not opened, because changes were kept.
          value={selected && offered.some(({ sn }) => sn === selected) ? selected : null}
          options={offered.map(({ ip, sn }) => ({ value: sn, label: ip }))}
          onChange={(sn) => sn && leave(() => switchOrlanMiniDevice(sn))}
        />
      </div>
      {selected === VIRTUAL_ORLANMINI_DEVICE.sn && (
        <span className="quiet">{formatMessage({ id: 'virtual-device-config-tip' })}</span>
      )}
    </>
  );
}
