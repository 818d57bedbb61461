import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { getNodeDante } from '../../api/endpoints/nodeCards';
import { findDantePorts } from '../../device/connectors/dantePorts';
import { findSpecialSettings } from '../../device/connectors/interfaceSettingAction';
import { isDanteInterface, isDanteSwitchCopy } from '../../device/connectors/interfaceState';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceTreeClickEvent, InterfaceCategory } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { lastDeviceClickAtom } from './deviceClick';

interface ConnectorClick {
  type: DeviceTreeClickEvent;
  payload: { interfaceId: number };
}

/** Opens the settings of a connector. Those of some kinds differ from the rest. */
export function chooseConnector(sn: string, { type, payload: { interfaceId } }: ConnectorClick): void {
  const interfaceInfo = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId);
  if (interfaceInfo && isDanteInterface(interfaceInfo)) {
    void chooseDantePort(sn, interfaceInfo);
    return;
  }
  if (interfaceInfo?.auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Audio) {
    lastDeviceClickAtom.set({ type: DeviceTreeClickEvent.clickAudioSetting, payload: { sn, interfaceId } });
    return;
  }
  const isUsual = type === DeviceTreeClickEvent.clickInterface && interfaceInfo !== undefined;
  const special = isUsual ? findSpecialSettings(interfaceInfo) : undefined;
  lastDeviceClickAtom.set({
    type: special ?? type,
    payload: { sn, interfaceId, ...(special !== undefined && { slotId: interfaceInfo?.slotId }) },
  });
}

/** The Dante port that was clicked last. @owner request */
let newestPort: InterfaceRecord | undefined;

/**
 * Opens the settings of a Dante port. The Dante module is asked for its state first, of which no report tells. Without
 * an answer the old settings stay open.
 */
async function chooseDantePort(sn: string, port: InterfaceRecord): Promise<void> {
  newestPort = port;
  const before = lastDeviceClickAtom.get();
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.danteInfo]);
  const reply = await getNodeDante({ interfaceId: String(port.interfaceId) }, { sn });
  if (!isSuccess(reply)) {
    tellRefusal(sn, reply);
    return;
  }
  const [danteInfo] = reply.data;
  store({ danteInfo });
  // The operator may have clicked something else meanwhile.
  if (lastDeviceClickAtom.get() !== before || newestPort !== port) return;
  const shown = isDanteSwitchCopy(port, danteInfo) ? (findDantePorts(sn)?.main ?? port) : port;
  lastDeviceClickAtom.set({
    type: DeviceTreeClickEvent.clickDanteSetting,
    payload: { sn, interfaceId: shown.interfaceId },
  });
}
