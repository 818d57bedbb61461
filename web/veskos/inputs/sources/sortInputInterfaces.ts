import { InterfaceType } from '../../foundation/enums/interface';
import { SIGNAL_PRESENT_STATES } from '../../foundation/tables/interfaceIcons';
import type { InterfaceRecord } from '../../foundation/types/interface';

export enum InputListMode {
  SLOT = 'slot',
  SIGNAL = 'signal',
  ONLYSIGNAL = 'onlySignal',
}

type Input = Pick<InterfaceRecord, 'auxiliaryInfo' | 'state'>;

/** USB inputs come first, and internal sources after the inputs that are of use. Each run keeps the given order. */
export function sortInputInterfaces<Item extends Input>(inputs: readonly Item[], mode: InputListMode): Item[] {
  const ofType = (type: InterfaceType) => inputs.filter((input) => input.auxiliaryInfo.connectorInfo.type === type);
  const [usb, internal] = [ofType(InterfaceType.USB3), ofType(InterfaceType.InterSource)];
  const ordinary = inputs.filter((input) => !usb.includes(input) && !internal.includes(input));
  const leads = ({ state }: Input) => mode === InputListMode.SLOT || SIGNAL_PRESENT_STATES.includes(state);
  const rest = mode === InputListMode.SIGNAL ? ordinary.filter((input) => !leads(input)) : [];
  return [...usb, ...ordinary.filter(leads), ...internal, ...rest];
}
