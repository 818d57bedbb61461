import type { CabinetDisplayMode, PrestoreImageType } from '../enums/cabinets';
import type { CabinetLibraryKind } from '../enums/device';
import type { OnOff } from '../enums/screen';
import type { ScreenBrightness } from './screenOutput';
import type { PlacedCabinet } from './topology';

export interface CabinetDisplayParam {
  displayMode: CabinetDisplayMode;
  /** The number of the test pattern, or 0 for none. */
  testPattern: number;
  indicatorLightState: OnOff;
  /** Whether the brightness rises slowly after power-on. */
  brightDecayEnable: OnOff;
  cableDisconnected: PrestoreImageType;
  brightness: ScreenBrightness;
  /** The greatest brightness in nits. */
  peakBrightness: { value: number };
  /** The switch, and the brightness in nits before and after the correction. */
  brightnessOverdrive: { brightnessOverdrive: OnOff; brightnessCorrPre: number; brightnessCorrAfter: number };
  gamma: { gammaValue: number; gammaValueScale: number };
}

/** The correction data that a cabinet may bring from its factory. */
export type FactoryDataKind = 'factoryMultilayer' | 'factoryLowGray' | 'factoryChroma';

export interface CabinetCorrectionParam extends Partial<Record<FactoryDataKind, OnOff>> {
  correctionEffectSwitch: { lowGraySwitchEnable: OnOff };
  /** Whether the cabinet has data for low brightness levels. */
  lowGrayFlag: OnOff;
}

export interface CabinetModule {
  /** The module's id, which is unique among the modules of all cabinets. */
  moduleID: number;
}

/** A cabinet that a device has found on one of its ports. It has a place only while it is on a canvas. */
export interface CabinetRecord extends Partial<PlacedCabinet> {
  cabinetID: number;
  /** The port to which the cabinet is connected. `connectorId` is its number, counted from 0. */
  cabinetIdObj: { slotId: number; connectorId: number };
  /** The cabinet's place along the cable of the port, counted from 0. */
  cabinetIndex: number;
  slotID: number;
  netportID: number;
  width: number;
  height: number;
  /** The version of the receiving card's firmware. */
  version: string;
  cabinetBaseInfo: {
    manufacturer: string;
    modelName: string;
    receivingCardModelName: string;
    fpgaVersion?: string;
    mcuVersion?: string;
    /** A note that is stored in the cabinet itself. */
    remark?: string;
    /** The functions of the cabinet. `moduleFlash` means that its modules can be written. */
    functionTable: { lowGray: OnOff; moduleFlash: OnOff; brightnessOverdrive: boolean };
  };
  cabinetDisplayParam: CabinetDisplayParam;
  cabinetCorrectionParam: CabinetCorrectionParam;
  cabinetModules: CabinetModule[];
  /** The measured values, in degrees Celsius and volts. The error bits add up until they are cleared. */
  monitor: { temperature: number; voltage: number; errorBits: number };
}

/** The settings that the format painter copies from one cabinet to others. */
export type CabinetConfig = Pick<CabinetRecord, 'width' | 'height' | 'cabinetDisplayParam'>;

export interface CabinetLibraryEntry {
  id: number;
  type: CabinetLibraryKind;
  name: string;
  version: string;
  /** The size of the cabinet's file in bytes. */
  size: number;
  /** The width of a virtual cabinet. Other cabinets lack it and the height. */
  width?: number;
  height?: number;
}

export interface CorrectionSwitch {
  enable: OnOff;
  switchMode: number;
}
