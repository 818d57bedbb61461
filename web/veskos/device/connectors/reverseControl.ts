import type { ListedDevice } from '../../api/client/send';
import { isSuccess } from '../../api/client/serviceReply';
import { putInterfaceReverseControl } from '../../api/endpoints/interfaceFiles';
import { OnOff } from '../../foundation/enums/screen';

/**
 * Sets the address for the reverse control of an interface on the device on display. An empty address switches reverse
 * control off. Resolves to true when the device has accepted the change.
 */
export async function setInterfaceReverseControl(
  interfaceId: number,
  { ip = '', port }: { ip?: string; port: number },
  device?: ListedDevice,
) {
  const reverseControl = { ip, port, enable: ip ? OnOff.on : OnOff.off };
  return isSuccess(await putInterfaceReverseControl([{ interfaceId, reverseControl }], device));
}
