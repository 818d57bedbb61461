import type { CorrectionCoefficientType, DisplayModeKind } from '../../../web/veskos/foundation/enums/cabinets';
import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type {
  CabinetLibraryEntry,
  CabinetRecord,
  CorrectionSwitch,
} from '../../../web/veskos/foundation/types/cabinet';
import type { AlarmRecord, CabinetAbnormality } from '../../../web/veskos/foundation/types/monitoring';
import type {
  LightSensor,
  MultiCard,
  PlanAttributes,
  PlanLogRecord,
  SchedulePlan,
} from '../../../web/veskos/foundation/types/schedule';
import type { ScreenBrightness, ScreenColor } from '../../../web/veskos/foundation/types/screenOutput';
import type {
  CabinetGroupRecord,
  CanvasInfo,
  NetPortRecord,
  SubScreenRecord,
} from '../../../web/veskos/foundation/types/topology';

export interface Canvas extends CanvasInfo {
  screenId: number;
}

export interface Coefficients {
  /** The kinds that were uploaded or adjusted and not reset since. */
  types: CorrectionCoefficientType[];
  average: number[];
  /** The average of single modules, where it is another. By module id. */
  modules: Record<number, number[]>;
  /** By side, and those of a single module by its id and the side, as in "4004-2". */
  seams: Record<string, number>;
}

export interface PlanRun {
  /** As it was when it began. It may have been deleted since. */
  plan: SchedulePlan;
  /** What it sets now: a brightness in per cent, or a channel's state. */
  wish: number;
  /** Comes back at the end of a plan that dims the wall. */
  before?: ScreenBrightness;
}

/** A device that sends to no cabinets has them all, but empty. */
export interface LedSections {
  /** Whoever changes a canvas calls `settleTopology`, which works out all that follows from it. */
  canvasList: Canvas[];
  netPortList: NetPortRecord[];
  netportBackupPairs: { masterNetportId: number; backupNetportId: number }[];
  /** Their places are kept with the canvases only. */
  cabinetList: CabinetRecord[];
  cabinetGroups: CabinetGroupRecord[];
  subScreenList: SubScreenRecord[];
  cabinetLibraryList: CabinetLibraryEntry[];
  /** Where the cabinets show their numbers, and the ports whose cabinets blink to be found. */
  deviceMapping: { canvasIDs: number[]; netportIDs: number[]; locatedPortIDs: number[] };
  deviceMonitorConfig: { isErrorBitOn: boolean; isFanOn: boolean };
  monitorAlarmInfo: { records: AlarmRecord[]; cabinetStates: CabinetAbnormality[] };
  /** The cabinets that do not take an update. */
  failingUpdateIds: number[];
  isNeedClearGray: boolean;
  /** By screen id. */
  correction: Record<number, CorrectionSwitch & { displayMode: DisplayModeKind; color?: ScreenColor }>;
  /** By cabinet id. A cabinet without an entry is uncorrected. */
  coefficients: Record<number, Coefficients>;
  planList: SchedulePlan[];
  planHistory: PlanLogRecord[];
  /** The plans that are acting, by their id. */
  planRuns: Record<number, PlanRun>;
  /** By screen id. */
  commonPlanAttr: Record<number, PlanAttributes>;
  lightSensorList: LightSensor[];
  multiCardList: MultiCard[];
  /** What the relays of a stopped screen go back to, by card and channel as in "1001-3". */
  relaysBeforeStop: Record<string, OnOff>;
}

export interface LedServiceSections {
  /** Groups, sub-screens, library entries and plans are numbered together: some requests name them without a device. */
  lastLedRecordId: number;
}
