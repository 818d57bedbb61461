import { OnOff } from '../../../../veskos/foundation/enums/screen';
import type { InputEchoParams } from '../../../sources/cards/describeSignal';
import type { SwitcherState } from '../switcher/switcherStore';

/** Lists the live pictures of the switcher, and those of the devices that share inputs with it. */
export function listEchoParams({
  device,
  streams,
  origins,
  isVirtual,
}: Pick<SwitcherState, 'device' | 'streams' | 'origins' | 'isVirtual'>): InputEchoParams[] {
  const toParams = (sn: string, layersEcho: InputEchoParams['layersEcho']) => ({ sn, layersEcho, echoState: OnOff.on });
  return [
    { ...toParams(device?.sn ?? '', streams), isVirtualDevice: isVirtual },
    ...origins.map((origin) => toParams(origin.device.sn, origin.streams)),
  ];
}
