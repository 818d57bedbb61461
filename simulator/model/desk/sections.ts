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
    /** How much of its travel the lever does not read, in per cent. Calibration ends that. */
    readsShortBy?: number;
  };

/** The check of a lever that was started last. */
export interface Calibration {
  lever: number;
  /** How many steps in a row were good. After a bad one the check comes to nothing. */
  goodSteps: number;
  isSpoilt: boolean;
}

/** The keys, knobs and levers of one console: the service's own, or a small one. */
export interface Desk {
  /** The last id that was given out. Configurations, areas and habits are counted together. */
  lastId: number;
  configs: CustomConfig[];
  habits: Habit[];
  keyPositions: KeyPositionBinding[];
  /** The last snapshot that the console has sent. */
  businessSnapshot: Partial<DataChangePayload>;
  /** The last key that the page had the desk act out. */
  keyCommand?: object;
  keyResponse: OnOff;
  midiBindings: MidiBindAttribute[];
  levers: Lever[];
  barSendState: BarSendState;
  /** What the desk remembers of its keys. Absent until one is pressed. */
  panel?: Panel;
  calibration?: Calibration;
}

/** What only a small console has. */
export interface DeskSections {
  desk?: Desk;
  miniBinding?: {
    uuid: string;
    switcherSn: string;
    /** How the switcher has saved its newest preset. The small console saves by the same choices. */
    savedPreset?: PresetWish;
  };
}

export interface Timecode extends Omit<TimecodeRecord, 'time' | 'sourceStatus'> {
  /** The time that the generator showed at `sinceMs`. */
  positionMs: number;
  sinceMs: number;
  /** The timecodes that have come in from outside: since when, and whether they have stopped. */
  signals: Partial<Record<TimecodeSourceKind, { sinceMs: number; isLost: boolean }>>;
  /** The number of the latest change. By it the ticks of an earlier one know that they are over. */
  revision: number;
}

export interface ConsoleSystem {
  ethernet: EthernetSettings;
  clock: Omit<ConsoleDateTime, 'timestamp'> & { offsetMs: number };
  keySkinId: number;
  keyMode: number;
  services: Partial<Record<SystemServiceIndex, SystemServiceAction>>;
  /** While the console restarts, the time from which the service answers again. */
  awayUntilMs?: number;
  /** The time at which the running factory reset ends. */
  resettingUntilMs?: number;
  /** What this console was made without. */
  lacking?: { hasNoTimecode?: boolean; lights: LightType[] };
}

export interface DeskServiceSections {
  desk: Desk;
  /** The other consoles in the network, with the names of the configurations that were shared with them. */
  otherConsoles: (DiscoveredConsole & { configNames: string[]; isOffline?: boolean })[];
  consoleSystem: ConsoleSystem;
  lights: LightRecord[];
  timecode: Timecode;
  picturePolling: PicturePolling;
  smartFiles: SmartFile[];
  cameras: PtzSignalRecord[];
  mediaServers: MediaServerDetail[];
  /** The programmes on keys. A key has one at most. */
  cueKeys: { key: number; serverId: number; programId: number; isPlaying?: boolean }[];
  /** The type of the last command that the media servers got. */
  mediaPlayType?: number;
  kvm: { roaming: KvmRoamingState; presets: KvmPresetRecord[] };
}
