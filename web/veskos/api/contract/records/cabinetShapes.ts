import type {
  CabinetConfig,
  CabinetDisplayParam,
  CabinetLibraryEntry,
  CabinetRecord,
} from '../../../foundation/types/cabinet';
import type { OnDevice } from '../../../foundation/types/deviceKey';
import { CONNECTOR_PLACE } from './commonShapes';
import { ANYTHING, ID, KEY_TEXT, optional, required, shapeOf } from './shape';

const DISPLAY_PARAM = shapeOf<CabinetDisplayParam>({
  displayMode: 0,
  testPattern: 0,
  indicatorLightState: 0,
  brightDecayEnable: 0,
  cableDisconnected: 0,
  brightness: { ratio: 0, ratioScale: 0, nit: 0 },
  peakBrightness: { value: 0 },
  brightnessOverdrive: { brightnessOverdrive: 0, brightnessCorrPre: 0, brightnessCorrAfter: 0 },
  gamma: { gammaValue: 0, gammaValueScale: 0 },
});

/** It is given to other cabinets. One that was made up would leave them dark. */
export const CABINET_CONFIG = shapeOf<CabinetConfig>({
  width: 0,
  height: 0,
  cabinetDisplayParam: required<CabinetDisplayParam>(DISPLAY_PARAM),
});

export const CABINET = shapeOf<CabinetRecord>({
  cabinetID: ID,
  cabinetIdObj: CONNECTOR_PLACE,
  cabinetIndex: 0,
  slotID: 0,
  netportID: 0,
  width: 0,
  height: 0,
  version: '',
  cabinetBaseInfo: {
    manufacturer: '',
    modelName: '',
    receivingCardModelName: '',
    fpgaVersion: optional<string>(''),
    mcuVersion: optional<string>(''),
    remark: optional<string>(''),
    functionTable: { lowGray: 0, moduleFlash: 0, brightnessOverdrive: false },
  },
  cabinetDisplayParam: DISPLAY_PARAM,
  cabinetCorrectionParam: {
    correctionEffectSwitch: { lowGraySwitchEnable: 0 },
    lowGrayFlag: 0,
    factoryMultilayer: ANYTHING,
    factoryLowGray: ANYTHING,
    factoryChroma: ANYTHING,
  },
  cabinetModules: [{ moduleID: ID }],
  monitor: { temperature: 0, voltage: 0, errorBits: 0 },
  // The place of the cabinet, which it has only while it is on a canvas.
  cabinetPosition: optional<{ x: number; y: number }>({ x: 0, y: 0 }),
  cabinetSize: optional<{ width: number; height: number }>({ width: 0, height: 0 }),
  angle: optional<number>(0),
});

export const LIBRARY_ENTRY = shapeOf<OnDevice<CabinetLibraryEntry>>({
  sn: KEY_TEXT,
  id: ID,
  type: 0,
  name: '',
  version: '',
  size: 0,
  width: optional<number>(0),
  height: optional<number>(0),
});
