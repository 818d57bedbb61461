import type { CabinetDisplayMode, PrestoreImageType } from '../enums/cabinets';
import type { CabinetLibraryKind } from '../enums/device';
import type { OnOff } from '../enums/screen';
import type { ScreenBrightness } from './screenOutput';
import type { PlacedCabinet } from './topology';

export interface CabinetDisplayParam {
  displayMode: CabinetDisplayMode;
  /** 0 is none. */
  testPattern: number;
  indicatorLightState: OnOff;
  /** The brightness rises slowly after power-on. */
  brightDecayEnable: OnOff;
  cableDisconnected: PrestoreImageType;
  brightness: ScreenBrightness;
  /** In nits. */
  peakBrightness: { value: number };
  /** The switch, and the brightness in nits before and after the correction. */
  brightnessOverdrive: { brightnessOverdrive: OnOff; brightnessCorrPre: number; brightnessCorrAfter: number };
  gamma: { gammaValue: number; gammaValueScale: number };
}

/** The correction data that a cabinet may bring from its factory. */
export type FactoryDataKind = 'factoryMultilayer' | 'factoryLowGray' | 'factoryChroma';

export interface CabinetCorrectionParam extends Partial<Record<FactoryDataKind, OnOff>> {
  correctionEffectSwitch: { lowGraySwitchEnable: OnOff };
  /** The cabinet holds low-gray data. */
  lowGrayFlag: OnOff;
}

export interface CabinetModule {
  /** Unique among the modules of all cabinets. */
  moduleID: number;
}

/** A cabinet that a device has found on one of its ports. It has a place only while it is on a canvas. */
export interface CabinetRecord extends Partial<PlacedCabinet> {
  cabinetID: number;
  /** `connectorId` is the port, counted from 0. */
  cabinetIdObj: { slotId: number; connectorId: number };
  /** Its place along the cable of the port, counted from 0. */
  cabinetIndex: number;
  slotID: number;
  netportID: number;
  width: number;
  height: number;
  /** Of the receiving card's firmware. */
  version: string;
  cabinetBaseInfo: {
    manufacturer: string;
    modelName: string;
    receivingCardModelName: string;
    fpgaVersion?: string;
    mcuVersion?: string;
    /** A note that the cabinet itself keeps. */
    remark?: string;
    /** `moduleFlash`: its modules can be written. */
    functionTable: { lowGray: OnOff; moduleFlash: OnOff; brightnessOverdrive: boolean };
  };
  cabinetDisplayParam: CabinetDisplayParam;
  cabinetCorrectionParam: CabinetCorrectionParam;
  cabinetModules: CabinetModule[];
  /** In degrees Celsius and volts. The error bits add up until they are cleared. */
  monitor: { temperature: number; voltage: number; errorBits: number };
}

/** What the format painter carries from one cabinet to others. */
export type CabinetConfig = Pick<CabinetRecord, 'width' | 'height' | 'cabinetDisplayParam'>;

export interface CabinetLibraryEntry {
  id: number;
  type: CabinetLibraryKind;
  name: string;
  version: string;
  /** Of its file, in bytes. */
  size: number;
  /** These two only in a virtual cabinet. */
  width?: number;
  height?: number;
}

export interface CorrectionSwitch {
  enable: OnOff;
  switchMode: number;
}
