import type { EthernetPort, LightType, NetworkPortMode } from '../../../foundation/enums/consoleSettings';
import type { PtzProtocolType, PtzSignalStatus } from '../../../foundation/enums/peripherals';
import type { DhcpMode } from '../../../foundation/enums/ports';
import type { OnOff } from '../../../foundation/enums/screen';
import { anything, ID, required, shapeOf } from './shape';

export const CAMERA = shapeOf({
  signalId: ID,
  name: '',
  protocolType: 0 as PtzProtocolType,
  ip: '',
  port: 0,
  account: '',
  password: '',
  speed: 0,
  status: 0 as PtzSignalStatus,
  /** The maker of the camera. This field and the next two are only for the VISCA protocol. */
  manufacturer: anything<number | undefined>(),
  portStream: anything<number | undefined>(),
  addrStream: anything<string | undefined>(),
});

export const CAMERA_STATUS = shapeOf({ signalId: ID, status: 0 as PtzSignalStatus });

export const LIGHT = shapeOf({
  lightType: 0 as LightType,
  mode: 0,
  /** The light's number among those of its type. */
  index: 0,
  onOff: 0 as OnOff,
  position: 0,
  brightness: 0,
  color: { R: 0, G: 0, B: 0 },
});

export const ETHERNET = shapeOf({
  mode: 0 as NetworkPortMode,
  // The ports stand in their order, and need not have an index.
  infos: required([
    {
      /** The port, which the service needs to know when only one is sent. */
      index: anything<EthernetPort>(),
      ip: '',
      netmask: '',
      gateway: '',
      dhcp: 0 as DhcpMode,
    },
  ]),
});

export const CONSOLE_CLOCK = shapeOf({
  /** The time in milliseconds. */
  timestamp: ID,
  timeZone: '',
  ntp: { enable: 0 as OnOff, server: '' },
});
