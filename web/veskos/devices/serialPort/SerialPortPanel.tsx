import { useEffect } from 'react';
import { deviceManager } from '../../device/core/DeviceManager';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { AttributePanel } from '../attributes/AttributePanel';
import type { DeviceTreeClick } from '../attributes/deviceClick';
import { CommandSection } from './CommandSection';
import { SerialPortForm } from './SerialPortForm';
import './serialPort.css';

const SECTIONS = [DeviceStoreKey.comInData, DeviceStoreKey.comCmdData];

/** The panel of a serial port: its settings, and the commands that the device can send through it. */
export function SerialPortPanel({ sn }: DeviceTreeClick['payload']) {
  const formatMessage = useFormatMessage();
  const settings = useDeviceSection(sn, DeviceStoreKey.comInData);
  const commands = useDeviceSection(sn, DeviceStoreKey.comCmdData);
  const obstacle = useDeviceObstacle(sn);
  // The data are loaded when the panel opens, in case an earlier load has failed.
  useEffect(() => void deviceManager.reloadSections(sn, SECTIONS, 'background'), [sn]);
  return (
    <AttributePanel title={formatMessage({ id: 'com-attribute' })}>
      <div className="attribute-sections">
        {!settings && !commands && <p className="no-rows">{formatMessage({ id: 'device-home-loading' })}</p>}
        {settings && <SerialPortForm sn={sn} settings={settings} obstacle={obstacle} />}
        {commands && <CommandSection sn={sn} commands={commands} obstacle={obstacle} />}
      </div>
    </AttributePanel>
  );
}
