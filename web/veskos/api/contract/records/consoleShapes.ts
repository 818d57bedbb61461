import type {
  ConsoleDateTime,
  EthernetPortSettings,
  EthernetSettings,
  LightRecord,
} from '../../../foundation/types/consoleSettings';
import type { PtzSignalRecord } from '../../../foundation/types/peripherals';
import { ANYTHING, ID, required, shapeOf } from './shape';

export const CAMERA = shapeOf<PtzSignalRecord>({
  ...{ signalId: ID, name: '', protocolType: 0, ip: '', port: 0 },
  ...{ account: '', password: '', speed: 0, status: 0 },
});

export const CAMERA_STATUS = shapeOf<Pick<PtzSignalRecord, 'signalId' | 'status'>>({ signalId: ID, status: 0 });

export const LIGHT = shapeOf<LightRecord>({
  ...{ lightType: 0, mode: 0, index: 0, onOff: 0, position: 0, brightness: 0 },
  color: { R: 0, G: 0, B: 0 },
});

const ETHERNET_PORTS = shapeOf<EthernetPortSettings[]>([
  // The ports stand in their order, and need not have an index.
  { index: ANYTHING, ip: '', netmask: '', gateway: '', dhcp: 0 },
]);

export const ETHERNET = shapeOf<EthernetSettings>({ mode: 0, infos: required<EthernetPortSettings[]>(ETHERNET_PORTS) });

export const CONSOLE_CLOCK = shapeOf<ConsoleDateTime>({
  timestamp: ID,
  timeZone: '',
  ntp: { enable: 0, server: '' },
});
