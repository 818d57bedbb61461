import type { InputEchoParams } from '../../../sources/cards/describeSignal';
import { getEchoState } from '../switcher/followEchoChoices';
import type { SwitcherState } from '../switcher/switcherStore';

/** Lists the live pictures of the switcher, and those of the devices that share inputs with it. */
export function listEchoParams({
  device,
  streams,
  origins,
  isVirtual,
  echoChoices,
}: Pick<SwitcherState, 'device' | 'streams' | 'origins' | 'isVirtual' | 'echoChoices'>): InputEchoParams[] {
  const toParams = (shown: SwitcherState['device'], layersEcho: InputEchoParams['layersEcho']) => ({
    sn: shown?.sn ?? '',
    layersEcho,
    echoState: getEchoState(shown, echoChoices),
  });
  return [
    { ...toParams(device, streams), isVirtualDevice: isVirtual },
    ...origins.map((origin) => toParams(origin.device, origin.streams)),
  ];
}
