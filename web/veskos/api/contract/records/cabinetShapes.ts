import type { CabinetDisplayMode, PrestoreImageType } from '../../../foundation/enums/cabinets';
import type { CabinetLibraryKind } from '../../../foundation/enums/device';
import type { OnOff } from '../../../foundation/enums/screen';
import type { CabinetConfig } from '../../../foundation/types/cabinet';
import { CONNECTOR_PLACE } from './commonShapes';
import { anything, ID, KEY_TEXT, optional, required, type Shape, shapeOf } from './shape';

export const DISPLAY_PARAM = shapeOf({
  displayMode: 0 as CabinetDisplayMode,
  /** The number of the test pattern, or 0 for none. */
  testPattern: 0,
  indicatorLightState: 0 as OnOff,
  /** Whether the brightness rises slowly after power-on. */
  brightDecayEnable: 0 as OnOff,
  cableDisconnected: 0 as PrestoreImageType,
  brightness: {
    /** The share of full brightness, in parts of `ratioScale`. */
    ratio: 0,
    ratioScale: 0,
    nit: 0,
  },
  /** The greatest brightness in nits. */
  peakBrightness: { value: 0 },
  /** The switch, and the brightness in nits before and after the correction. */
  brightnessOverdrive: { brightnessOverdrive: 0 as OnOff, brightnessCorrPre: 0, brightnessCorrAfter: 0 },
  gamma: { gammaValue: 0, gammaValueScale: 0 },
});

/** It is given to other cabinets. One that was made up would leave them dark. */
export const CABINET_CONFIG: Shape<CabinetConfig> = shapeOf({
  width: 0,
  height: 0,
  cabinetDisplayParam: required(DISPLAY_PARAM),
});

/** A cabinet that a device has found on one of its ports. */
export const CABINET = shapeOf({
  cabinetID: ID,
  /** The port to which the cabinet is connected. `connectorId` is its number, counted from 0. */
  cabinetIdObj: CONNECTOR_PLACE,
  /** The cabinet's place along the cable of the port, counted from 0. */
  cabinetIndex: 0,
  slotID: 0,
  netportID: 0,
  width: 0,
  height: 0,
  /** The version of the receiving card's firmware. */
  version: '',
  cabinetBaseInfo: {
    manufacturer: '',
    modelName: '',
    receivingCardModelName: '',
    fpgaVersion: optional(''),
    mcuVersion: optional(''),
    /** A note that is stored in the cabinet itself. */
    remark: optional(''),
    /** The functions of the cabinet. `moduleFlash` means that its modules can be written. */
    functionTable: { lowGray: 0 as OnOff, moduleFlash: 0 as OnOff, brightnessOverdrive: false },
  },
  cabinetDisplayParam: DISPLAY_PARAM,
  cabinetCorrectionParam: {
    correctionEffectSwitch: { lowGraySwitchEnable: 0 as OnOff },
    /** Whether the cabinet has data for low brightness levels. */
    lowGrayFlag: 0 as OnOff,
    factoryMultilayer: anything<OnOff | undefined>(),
    factoryLowGray: anything<OnOff | undefined>(),
    factoryChroma: anything<OnOff | undefined>(),
  },
  cabinetModules: [
    {
      /** The module's id, which is unique among the modules of all cabinets. */
      moduleID: ID,
    },
  ],
  /** The measured values, in degrees Celsius and volts. The error bits add up until they are cleared. */
  monitor: { temperature: 0, voltage: 0, errorBits: 0 },
  /** The cabinet's position relative to the canvas. This field and the next two are missing while it is on none. */
  cabinetPosition: optional({ x: 0, y: 0 }),
  /** The size of the cabinet as it hangs. After a quarter turn, width and height are exchanged. */
  cabinetSize: optional({ width: 0, height: 0 }),
  /** The angle in degrees. */
  angle: optional(0),
});

export const LIBRARY_ENTRY = shapeOf({
  sn: KEY_TEXT,
  id: ID,
  type: 0 as CabinetLibraryKind,
  name: '',
  version: '',
  /** The size of the cabinet's file in bytes. */
  size: 0,
  /** The width of a virtual cabinet. Other cabinets lack it and the height. */
  width: optional(0),
  height: optional(0),
});
