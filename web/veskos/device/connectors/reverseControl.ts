import { putInterfaceReverseControl } from '../../api/endpoints/interfaceFiles';
import { OnOff } from '../../foundation/enums/screen';
import { sendInterfaces } from './confirmInterface';

/**
 * Sets the address for the reverse control of an interface. An empty address switches reverse control off. Resolves to
 * true when the device has accepted the change, and tells the operator of a refusal.
 */
export async function setInterfaceReverseControl(
  interfaceId: number,
  { ip = '', port }: { ip?: string; port: number },
  device: { sn: string },
) {
  const reverseControl = { ip, port, enable: ip ? OnOff.on : OnOff.off };
  return sendInterfaces(device.sn, [{ interfaceId, reverseControl }], putInterfaceReverseControl);
}
