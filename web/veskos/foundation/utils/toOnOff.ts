import { OnOff } from '../enums/screen';

export const toOnOff = (isOn: unknown): OnOff => (isOn ? OnOff.on : OnOff.off);
