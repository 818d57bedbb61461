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
  /** The kinds of coefficients that were uploaded or adjusted and not reset since. */
  types: CorrectionCoefficientType[];
  average: number[];
  /** The averages of those modules that have one of their own, by module id. */
  modules: Record<number, number[]>;
  /** The seams by their side. Those of a single module have its id before the side, as in "4004-2". */
  seams: Record<string, number>;
}

export interface PlanRun {
  /** The plan as it was when it began. It may have been deleted since. */
  plan: SchedulePlan;
  /** What the plan sets now: a brightness in per cent, or the state of a channel. */
  wish: number;
  /** The brightness that the wall gets back when the plan ends. */
  before?: ScreenBrightness;
}

/** What a device keeps of its cabinets. One that sends to none has the same lists, but empty. */
export interface LedSections {
  /** The canvases. Whoever changes one calls `settleTopology`, which works out all that follows from it. */
  canvasList: Canvas[];
  netPortList: NetPortRecord[];
  netportBackupPairs: { masterNetportId: number; backupNetportId: number }[];
  /** The cabinets, without their places, which are kept with the canvases. */
  cabinetList: CabinetRecord[];
  cabinetGroups: CabinetGroupRecord[];
  subScreenList: SubScreenRecord[];
  cabinetLibraryList: CabinetLibraryEntry[];
  /** The canvases that show the cabinets' numbers, the ports that do, and the ports whose cabinets blink. */
  deviceMapping: { canvasIDs: number[]; netportIDs: number[]; locatedPortIDs: number[] };
  deviceMonitorConfig: { isErrorBitOn: boolean; isFanOn: boolean };
  monitorAlarmInfo: { records: AlarmRecord[]; cabinetStates: CabinetAbnormality[] };
  /** The cabinets that do not take an update. */
  failingUpdateIds: number[];
  isNeedClearGray: boolean;
  /** The correction of each screen, by screen id. */
  correction: Record<number, CorrectionSwitch & { displayMode: DisplayModeKind; color?: ScreenColor }>;
  /** The coefficients of each cabinet, by its id. A cabinet without an entry is uncorrected. */
  coefficients: Record<number, Coefficients>;
  planList: SchedulePlan[];
  planHistory: PlanLogRecord[];
  /** The plans that are acting, by their id. */
  planRuns: Record<number, PlanRun>;
  /** The plan settings of each screen, by screen id. */
  commonPlanAttr: Record<number, PlanAttributes>;
  lightSensorList: LightSensor[];
  multiCardList: MultiCard[];
  /** What the relays of a stopped screen go back to, by card and channel, as in "1001-3". */
  relaysBeforeStop: Record<string, OnOff>;
}

export interface LedServiceSections {
  /** The last id of a group, sub-screen, library entry or plan. Some requests name these without a device. */
  lastLedRecordId: number;
}
