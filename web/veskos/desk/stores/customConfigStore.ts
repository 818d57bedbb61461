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
  /** That of the console's model. */
  defaultConfig: CustomConfig | undefined;
  /** The open configuration with the changes that have not been saved. */
  draftConfig: CustomConfig | undefined;
  /** What can be laid on the keys, in groups. */
  funcPanelList: readonly FunctionGroup[] | undefined;
  showUnsaveWarningModal: boolean;
  /** What the operator wanted to do when that warning came. */
  userAction: ((...args: unknown[]) => unknown) | undefined;
  userActionArgs: readonly unknown[] | undefined;
  /** What knobs and faders can be given, in groups. */
  knokEvents: readonly FunctionGroup[] | undefined;
  importType: string | number | undefined;
  /** All configurations of the model. */
  customConfigList: readonly CustomConfigEntry[];
  selectedConfigId: number | undefined;
  /** Another console has sent a configuration of the desk to this one. */
  isReciveConfigShare: boolean;
  keyBoardData: readonly KeyArea[];
  isConfiguring: boolean;
  /** Which view of the configuration page is open: the list, or the editor of a configuration or of a habit. */
  configType: ConfigType;
  attrSetVisiable: boolean;
  activeKeyType: ControlKind | undefined;
  /** The key, knob, fader or T-bar whose settings are shown. */
  activeKey: KeyButton | DeskLever | undefined;
  configChanged: boolean;
  /** These objects or functions lie on the next keys, knobs or faders that are pressed. */
  waitBindList: readonly (BusinessItem | FunctionItem)[];
}

const INITIAL: Fields = {
  config: undefined,
  defaultConfig: undefined,
  draftConfig: undefined,
  funcPanelList: undefined,
  showUnsaveWarningModal: false,
  userAction: undefined,
  userActionArgs: undefined,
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
  configChanged: false,
  waitBindList: [],
};

/** The configurations of the desk, as the page works on them. */
export const CustomConfigStore = createStore<Fields & Setters<Fields, keyof Fields>>((set) => ({
  ...INITIAL,
  ...createSetters<Fields, keyof Fields>(set, Object.keys(INITIAL) as (keyof Fields)[]),
}));
