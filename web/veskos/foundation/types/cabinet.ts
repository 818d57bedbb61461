import type { CABINET, DISPLAY_PARAM, LIBRARY_ENTRY } from '../../api/contract/records/cabinetShapes';
import type { Of } from '../../api/contract/records/shape';
import type { OnOff } from '../enums/screen';

export type CabinetDisplayParam = Of<typeof DISPLAY_PARAM>;

/** The correction data that a cabinet may bring from its factory. */
export type FactoryDataKind = 'factoryMultilayer' | 'factoryLowGray' | 'factoryChroma';

export type CabinetModule = CabinetRecord['cabinetModules'][number];
export type CabinetRecord = Of<typeof CABINET>;

/** The settings that the format painter copies from one cabinet to others. */
export type CabinetConfig = Pick<CabinetRecord, 'width' | 'height' | 'cabinetDisplayParam'>;

export type CabinetLibraryEntry = Omit<Of<typeof LIBRARY_ENTRY>, 'sn'>;

export interface CorrectionSwitch {
  enable: OnOff;
  switchMode: number;
}
