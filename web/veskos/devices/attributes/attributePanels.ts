import type { ComponentType } from 'react';
import { DeviceTreeClickEvent } from '../../foundation/enums/interface';
import { DanteAttributePanel } from '../dante/DanteAttributePanel';
import { SdiMatrixPanel } from '../sdiMatrix/SdiMatrixPanel';
import { SerialPortPanel } from '../serialPort/SerialPortPanel';
import { AudioInterfaceInfo } from './AudioInterfaceInfo';
import { CameraCardPanel } from './CameraCardPanel';
import type { DeviceTreeClick } from './deviceClick';
import { InterfacePanel } from './InterfacePanel';
import { SubcardPanel } from './SubcardPanel';

/**
 * The panel that each click on the device page opens in the attribute area. A click without a row here opens nothing.
 */
export const ATTRIBUTE_PANELS: Readonly<
  Partial<Record<DeviceTreeClickEvent, ComponentType<DeviceTreeClick['payload']>>>
> = {
  [DeviceTreeClickEvent.clickInterface]: InterfacePanel,
  [DeviceTreeClickEvent.clickSubcard]: SubcardPanel,
  [DeviceTreeClickEvent.clickIPCSetting]: CameraCardPanel,
  [DeviceTreeClickEvent.clickSDIMatrixSetting]: SdiMatrixPanel,
  [DeviceTreeClickEvent.clickComSetting]: SerialPortPanel,
  [DeviceTreeClickEvent.clickDanteSetting]: DanteAttributePanel,
  [DeviceTreeClickEvent.clickAudioSetting]: AudioInterfaceInfo,
};
