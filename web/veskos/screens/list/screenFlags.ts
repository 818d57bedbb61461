/*
 * Turns the state of a screen and its devices into warnings, an icon with a text. The device part
 * joins the lines of the affected devices into one flag for each kind of trouble, and the screen
 * part puts the interface warning in front of these.
 */
import { Hourglass, Lock, type LucideIcon, Unplug, WifiOff } from 'lucide-react';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { colon } from '../../foundation/messages/colon';
import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenDeviceItem, ScreenListItem } from '../../foundation/types/screenRecord';
import { isPlaceholderScreen } from '../lifecycle/isPlaceholderScreen';
import { getBusyDeviceTips } from '../model/screenBlockage';

export interface ScreenFlag {
  kind: 'pulled-out' | 'offline' | 'busy' | 'held';
  Icon: LucideIcon;
  text: string;
}

/** What needs the operator's attention on these devices, one flag for each kind of trouble. */
export function listDeviceFlags(devices: readonly ScreenDeviceItem[]): ScreenFlag[] {
  // Gives a list of one flag or none, so the result can be spread. A falsy line means that the
  // device does not have this trouble.
  const flag = (kind: ScreenFlag['kind'], Icon: LucideIcon, lineOf: (device: ScreenDeviceItem) => unknown) => {
    const text = devices.map(lineOf).filter(Boolean).join('\n');
    return text ? [{ kind, Icon, text }] : [];
  };
  const [offline, held] = [formatMessage({ id: 'offline' }), formatMessage({ id: 'device-home-other-controller' })];
  return [
    ...flag(
      'offline',
      WifiOff,
      ({ name, online }) => online === DeviceOnlineState.offline && `${name}${colon()}${offline}`,
    ),
    ...flag('busy', Hourglass, ({ sn, progress }) => {
      // Asks for one device at a time, so that the tip is joined with that device's own progress:
      // 40 adds "40 %", while 0 leaves the tip alone.
      const [tip] = getBusyDeviceTips([sn]);
      return tip && progress > 0 ? `${tip} ${progress} %` : tip;
    }),
    ...flag('held', Lock, ({ name, appender }) => appender.length > 0 && `${name}${colon()}${held}`),
  ];
}

export function listScreenFlags({ id, haveAbnormalInterface, deviceList }: ScreenListItem): ScreenFlag[] {
  // A placeholder gets no device flags, but it can still be marked as pulled out.
  const flags = isPlaceholderScreen(id) ? [] : listDeviceFlags(deviceList);
  if (!haveAbnormalInterface) return flags;
  return [{ kind: 'pulled-out', Icon: Unplug, text: formatMessage({ id: 'screen-list-pulled-out' }) }, ...flags];
}
