import type { ListedDevice } from '../../api/client/send';
import { isSuccess } from '../../api/client/serviceReply';
import { putInterfaceReverseControl } from '../../api/endpoints/interfaceFiles';
import { OnOff } from '../../foundation/enums/screen';

/** On the entered device, unless another is named. An empty address switches it off. Tells whether the device has accepted it. */
export async function setInterfaceReverseControl(
  interfaceId: number,
  { ip = '', port }: { ip?: string; port: number },
  device?: ListedDevice,
) {
  const reverseControl = { ip, port, enable: ip ? OnOff.on : OnOff.off };
  return isSuccess(await putInterfaceReverseControl([{ interfaceId, reverseControl }], device));
}
