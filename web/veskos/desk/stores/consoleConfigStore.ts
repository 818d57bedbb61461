import { create } from 'zustand';
import type { ConfigUseState, ConsoleType } from '../../foundation/enums/deskConfig';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { ActiveConfigMidiInfo, ActiveHabitConfig } from '../../worker/modelTypes';
import { createSetters, type Setters } from './createSetters';
import { type BusinessLists, EMPTY_BUSINESS_LISTS, FIELD_OF_TAG, type TaggedUpdate } from './modelTags';

/** The habit that the settings pages show, with the desk that it belongs to. */
interface SelectedHabitConfig extends ActiveHabitConfig {
  consoleType?: string;
  orlanminiSn?: string;
}

interface Fields extends BusinessLists {
  activeConfig?: CustomConfig;
  activeHabitConfig?: ActiveHabitConfig;
  selectedHabitConfig?: SelectedHabitConfig;
  /** The habits of the active configuration. */
  usedConfigList: readonly { configID: number; configName: string; state: ConfigUseState; isDefault: boolean }[];
  selectUsedConfigId?: number;
  userAction?: unknown;
  consoleType?: ConsoleType;
  activeConfigMidiInfo?: ActiveConfigMidiInfo;
  /** The kind of the sources that the keys show. The next field says from which device they are. */
  signalType: LayerSourceTabLabel;
  selectPanelDeviceSn?: string;
  /** The kind of sources that was chosen on the settings pages, as were the fields below. */
  currentAttrIndex: LayerSourceTabLabel;
  signalTypeList: readonly LayerSourceTabLabel[];
  selectDeviceSn?: string;
  orlanminiSelectedSn?: string;
}

const PLAIN_FIELDS = [
  'selectUsedConfigId',
  'usedConfigList',
  'activeConfig',
  'activeHabitConfig',
  'selectedHabitConfig',
  'consoleType',
  'activeConfigMidiInfo',
  'signalType',
  'currentAttrIndex',
  'signalTypeList',
  'selectPanelDeviceSn',
  'selectDeviceSn',
  'orlanminiSelectedSn',
] as const;

export interface ConsoleConfigState extends Fields, Required<Setters<Fields, (typeof PLAIN_FIELDS)[number]>> {
  setter(update: TaggedUpdate): void;
}

/** The configuration of the desk, and the lists as the desk shows them. */
export const useConsoleConfigStore = create<ConsoleConfigState>((set) => ({
  ...EMPTY_BUSINESS_LISTS,
  usedConfigList: [],
  signalType: LayerSourceTabLabel.InputSource,
  currentAttrIndex: LayerSourceTabLabel.InputSource,
  signalTypeList: [],
  ...createSetters(set as (fields: Partial<Fields>) => void, PLAIN_FIELDS),
  setter({ tag, data }) {
    const field = FIELD_OF_TAG[tag];
    if (field) set({ [field]: data });
  },
}));
