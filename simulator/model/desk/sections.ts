import type {
  LightType,
  SystemServiceAction,
  SystemServiceIndex,
  TimecodeSourceKind,
} from '../../../web/veskos/foundation/enums/consoleSettings';
import type { BarSendState } from '../../../web/veskos/foundation/enums/deskConfig';
import type { KvmRoamingState } from '../../../web/veskos/foundation/enums/peripherals';
import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { DataChangePayload } from '../../../web/veskos/foundation/types/businessSnapshot';
import type {
  ConsoleDateTime,
  EthernetSettings,
  LightRecord,
  PicturePolling,
  SmartFile,
  TimecodeRecord,
} from '../../../web/veskos/foundation/types/consoleSettings';
import type {
  CustomConfig,
  DiscoveredConsole,
  Habit,
  KeyPositionBinding,
  LeverPosition,
  LeverTolerance,
  MidiBindAttribute,
} from '../../../web/veskos/foundation/types/deskConfig';
import type {
  KvmPresetRecord,
  MediaServerDetail,
  PtzSignalRecord,
} from '../../../web/veskos/foundation/types/peripherals';
import type { PresetWish } from '../presets/storePreset';
import type { Panel } from './keys/panel';

export type Lever = Pick<LeverPosition, 'index' | 'percent' | 'direction'> &
  LeverTolerance & {
    /** How much of its travel it does not read, in per cent, until it is calibrated. */
    readsShortBy?: number;
  };

/** The check of a lever that was started last. */
export interface Calibration {
  lever: number;
  /** The steps that were taken with the lever at its place. After one that was not, the check comes to nothing. */
  goodSteps: number;
  isSpoilt: boolean;
}

/** The keys, knobs and levers of one console: the service's own, or a small one. */
export interface Desk {
  /** Configurations, areas and habits are counted together, and no id is given twice. */
  lastId: number;
  configs: CustomConfig[];
  habits: Habit[];
  keyPositions: KeyPositionBinding[];
  /** The last one that was sent. */
  businessSnapshot: Partial<DataChangePayload>;
  /** The last key that the page had the desk act out. */
  keyCommand?: object;
  keyResponse: OnOff;
  midiBindings: MidiBindAttribute[];
  levers: Lever[];
  barSendState: BarSendState;
  /** Absent until a key is pressed. */
  panel?: Panel;
  calibration?: Calibration;
}

/** Only a small console has these. */
export interface DeskSections {
  desk?: Desk;
  miniBinding?: {
    uuid: string;
    switcherSn: string;
    /** How its switcher has saved the newest preset. It saves by the same choices. */
    savedPreset?: PresetWish;
  };
}

export interface Timecode extends Omit<TimecodeRecord, 'time' | 'sourceStatus'> {
  /** Where the generator stood at `sinceMs`. */
  positionMs: number;
  sinceMs: number;
  /** What has come in at the other sources: since when, and whether it has stopped. */
  signals: Partial<Record<TimecodeSourceKind, { sinceMs: number; isLost: boolean }>>;
  /** Rises with every change, by which the ticks of an earlier one know to end. */
  revision: number;
}

export interface ConsoleSystem {
  ethernet: EthernetSettings;
  clock: Omit<ConsoleDateTime, 'timestamp'> & { offsetMs: number };
  keySkinId: number;
  keyMode: number;
  services: Partial<Record<SystemServiceIndex, SystemServiceAction>>;
  /** Until then the service answers nobody, because the console restarts. */
  awayUntilMs?: number;
  /** Until then a factory reset runs. */
  resettingUntilMs?: number;
  /** What this console was made without. */
  lacking?: { hasNoTimecode?: boolean; lights: LightType[] };
}

export interface DeskServiceSections {
  desk: Desk;
  /** Consoles elsewhere in the network, with the names of the configurations that were shared with them. */
  otherConsoles: (DiscoveredConsole & { configNames: string[]; isOffline?: boolean })[];
  consoleSystem: ConsoleSystem;
  lights: LightRecord[];
  timecode: Timecode;
  picturePolling: PicturePolling;
  smartFiles: SmartFile[];
  cameras: PtzSignalRecord[];
  mediaServers: MediaServerDetail[];
  /** The programmes that lie on keys. A key has one at most. */
  cueKeys: { key: number; serverId: number; programId: number; isPlaying?: boolean }[];
  /** The type of the last command that the media servers got. */
  mediaPlayType?: number;
  kvm: { roaming: KvmRoamingState; presets: KvmPresetRecord[] };
}
