import { createStore } from 'zustand/vanilla';
import type { ControlKind } from '../../foundation/enums/desk';
import { ConfigType } from '../../foundation/enums/deskConfig';
import type { CustomConfig, CustomConfigEntry } from '../../foundation/types/deskConfig';
import type { DeskLever, KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import type { FunctionGroup, FunctionItem } from '../areas/functionGroups';
import { createSetters, type Setters } from './createSetters';
import type { BusinessItem } from './modelTags';

interface Fields {
  /** The configuration that is open, as the service has it. */
  config: CustomConfig | undefined;
  /** The default configuration of the console's model. */
  defaultConfig: CustomConfig | undefined;
  /** The open configuration with the changes that have not been saved. */
  draftConfig: CustomConfig | undefined;
  /** The functions that can be laid on the keys, in groups. */
  funcPanelList: readonly FunctionGroup[] | undefined;
  showUnsaveWarningModal: boolean;
  /** The action of the operator that the warning has held up. */
  userAction: ((...args: unknown[]) => unknown) | undefined;
  /** The functions that knobs and faders can have, in groups. */
  knokEvents: readonly FunctionGroup[] | undefined;
  importType: string | number | undefined;
  /** All configurations of the model. */
  customConfigList: readonly CustomConfigEntry[];
  selectedConfigId: number | undefined;
  /** Whether another console has sent a configuration of the desk to this one. */
  isReciveConfigShare: boolean;
  keyBoardData: readonly KeyArea[];
  isConfiguring: boolean;
  /** The view of the configuration page that is open: the list, or the editor of a configuration or of a habit. */
  configType: ConfigType;
  attrSetVisiable: boolean;
  activeKeyType: ControlKind | undefined;
  /** The key, knob, fader or T-bar whose settings are shown. */
  activeKey: KeyButton | DeskLever | undefined;
  /** The objects or functions that are laid on the next keys, knobs or faders that are pressed. */
  waitBindList: readonly (BusinessItem | FunctionItem)[];
}

const INITIAL: Fields = {
  config: undefined,
  defaultConfig: undefined,
  draftConfig: undefined,
  funcPanelList: undefined,
  showUnsaveWarningModal: false,
  userAction: undefined,
  knokEvents: undefined,
  importType: undefined,
  customConfigList: [],
  selectedConfigId: undefined,
  isReciveConfigShare: false,
  keyBoardData: [],
  isConfiguring: false,
  configType: ConfigType.defalut,
  attrSetVisiable: false,
  activeKeyType: undefined,
  activeKey: undefined,
  waitBindList: [],
};

/** The configurations of the desk, as the page works on them. */
export const CustomConfigStore = createStore<Fields & Setters<Fields, keyof Fields>>((set) => ({
  ...INITIAL,
  ...createSetters<Fields, keyof Fields>(set, Object.keys(INITIAL) as (keyof Fields)[]),
}));
