import { create } from 'zustand';
import type {
  EdgeFusionMode,
  EdgeSide,
  OnOff,
  ScreenGroupKind,
  ScreenType,
  SpliceMode,
} from '../../foundation/enums/screen';
import type { ScreenGroupOrder } from '../../foundation/layout/screenGroupOrder';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput, NormalScreenGroup, SuperScreenGroup } from '../../foundation/types/screen';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import type { EmptyScreenEntry, ScreenListItem, ScreenRecord } from '../../foundation/types/screenRecord';
import type { HdrSettings } from '../../foundation/types/signalColour';

/** Outputs that are shown in place of the reported ones until the devices have answered. */
export interface MosaicDraft {
  outputList: readonly OnDevice<MosaicOutput>[];
  template?: { row: number; col: number };
}

/** These follow the devices' `screenList` sections. Nobody writes them: change a section with `changeScreenShares`. */
interface DerivedFields {
  /** Oldest first. */
  normalScreenList: readonly NormalScreenGroup[];
  superScreenList: readonly SuperScreenGroup[];
  /** The normal screens, then the super screens. */
  allScreen: readonly ScreenRecord[];
  screenList: readonly ScreenListItem[];
  /** The screen of `selectedId`. */
  currentScreen: ScreenRecord | undefined;
  currentDeviceList: readonly { value: string; selected: boolean }[];
  fusionMode: EdgeFusionMode;
  edgeFusionSwitch: OnOff;
  /** True when the selected device does NOT match the device of the screen's outputs. */
  versionMatch: boolean;
}

/** The state of the screen configuration page. */
interface PageFields {
  /** Kept on a screen that exists, and `selectedDevice` on devices of that screen. */
  selectedId: string;
  selectedDevice: readonly string[];
  selectedType: 'tabSelect' | 'canvasSelect';
  projectIdForSelectScreen: string;
  controlScreenList: readonly (Pick<ScreenListItem, 'id' | 'type' | 'deviceList'> & { domId: string })[];
  emptyScreens: readonly EmptyScreenEntry[];

  leftScreenExpanded: boolean;
  activeGroupKeys: readonly ScreenGroupKind[];
  expandedScreenKeys: readonly string[];
  expandedDeviceCategorys: readonly string[];
  screenOrderData: ScreenGroupOrder | undefined;
  supportMultiCheck: boolean;
  showCreate: boolean;
  enableSwitch: boolean;

  showCreateScreen: boolean;
  createScreenType: 'screen' | 'superScreen' | undefined;
  /** Without an id a screen is being created. `selectedInfo` holds serial numbers, or guids for a super screen. */
  currentEditScreen: { id?: string; screenName: string; selectedInfo: string[]; screenType?: ScreenType } | undefined;
  screenCreateCommandKeypostion: number | undefined;
  screenBindList: readonly { unique: string; type: number; index: number }[];

  screenLock: boolean;
  currentSpliceMode: SpliceMode;
  curTemplate: { row: number; col: number };
  selectInterfaces: readonly OnDevice<MosaicOutput>[];
  supportRotate: boolean;
  outputsRotateAngle: number | undefined;
  isMosaicReplacing: boolean;
  /** Of the screen that uses an interface already. */
  usedScreenName: string;
  showResetModal: { resetModal: boolean; index: number };
  showDelayTipModal: boolean;

  showOverlapModal: { show: boolean; title: string };
  overlapWidthInfo: { value: number; type: EdgeSide };
  basicGammaInfo: { gammaEnable: boolean; gamma: number };
  isSettingEdgeCompensation: boolean;
  isSettingEdgeFusion: boolean;
  HDRAttrData: HdrSettings | undefined;
  testPatternEditData: ScreenTestPattern | undefined;
  supportNewTestPattern: boolean | null;
}

export interface ScreenFields extends DerivedFields, PageFields {
  /** As the service has told them, also with members that are gone. Change them with `changeSuperScreens`. */
  reportedSuperScreens: readonly SuperScreenGroup[];
  /** By guid. */
  mosaicDrafts: Readonly<Record<string, MosaicDraft | undefined>>;
  fetchingScreenListCount: number;
}

type Setters<Key extends keyof PageFields> = { [Field in Key as `set${Capitalize<Field>}`]: Setter<Field> };
type Setter<Field extends keyof PageFields> = (value: PageFields[Field]) => void;

export type ScreenState = ScreenFields &
  Setters<
    | 'selectedId'
    | 'selectedDevice'
    | 'projectIdForSelectScreen'
    | 'controlScreenList'
    | 'createScreenType'
    | 'currentEditScreen'
    | 'currentSpliceMode'
    | 'curTemplate'
    | 'selectInterfaces'
    | 'isMosaicReplacing'
    | 'showResetModal'
    | 'isSettingEdgeCompensation'
    | 'isSettingEdgeFusion'
  > & { setEmptyScreens(list: readonly EmptyScreenEntry[], droppedGuids?: readonly string[]): void };

const INITIAL_FIELDS: ScreenFields = {
  normalScreenList: [],
  superScreenList: [],
  reportedSuperScreens: [],
  mosaicDrafts: {},
  fetchingScreenListCount: 0,

  allScreen: [],
  screenList: [],
  currentScreen: undefined,
  currentDeviceList: [],
  fusionMode: 0 satisfies EdgeFusionMode.basic,
  edgeFusionSwitch: 0 satisfies OnOff.off,
  versionMatch: false,

  selectedId: '',
  selectedDevice: [],
  selectedType: 'tabSelect',
  projectIdForSelectScreen: '',
  controlScreenList: [],
  emptyScreens: [],

  leftScreenExpanded: true,
  activeGroupKeys: [0 satisfies ScreenGroupKind.normal],
  expandedScreenKeys: [],
  expandedDeviceCategorys: [],
  screenOrderData: undefined,
  supportMultiCheck: false,
  showCreate: true,
  enableSwitch: false,

  showCreateScreen: false,
  createScreenType: undefined,
  currentEditScreen: undefined,
  screenCreateCommandKeypostion: undefined,
  screenBindList: [{ unique: '', type: 0, index: 0 }],

  screenLock: false,
  currentSpliceMode: 0 satisfies SpliceMode.topology,
  curTemplate: { row: 0, col: 0 },
  selectInterfaces: [],
  supportRotate: false,
  outputsRotateAngle: undefined,
  isMosaicReplacing: false,
  usedScreenName: '',
  showResetModal: { resetModal: false, index: 0 },
  showDelayTipModal: false,

  showOverlapModal: { show: false, title: 'overlap-skip-advanced' },
  overlapWidthInfo: { value: 0, type: -1 satisfies EdgeSide.none },
  basicGammaInfo: { gammaEnable: false, gamma: 0 },
  isSettingEdgeCompensation: false,
  isSettingEdgeFusion: false,
  HDRAttrData: undefined,
  testPatternEditData: undefined,
  supportNewTestPattern: null,
};

/** The screens of the open project. */
export const useScreenStore = create<ScreenState>((set) => {
  const setter =
    <Field extends keyof PageFields>(field: Field): Setter<Field> =>
    (value) =>
      set((state) => (state[field] === value ? state : { [field]: value }));

  return {
    ...INITIAL_FIELDS,
    setSelectedId: setter('selectedId'),
    setSelectedDevice: setter('selectedDevice'),
    setProjectIdForSelectScreen: setter('projectIdForSelectScreen'),
    setControlScreenList: setter('controlScreenList'),
    setCreateScreenType: setter('createScreenType'),
    setCurrentEditScreen: setter('currentEditScreen'),
    setCurrentSpliceMode: setter('currentSpliceMode'),
    setCurTemplate: setter('curTemplate'),
    setSelectInterfaces: setter('selectInterfaces'),
    setIsMosaicReplacing: setter('isMosaicReplacing'),
    setShowResetModal: setter('showResetModal'),
    setIsSettingEdgeCompensation: setter('isSettingEdgeCompensation'),
    setIsSettingEdgeFusion: setter('isSettingEdgeFusion'),
    setEmptyScreens: (list, droppedGuids = []) =>
      set({ emptyScreens: list.filter(({ guid }) => !droppedGuids.includes(guid)) }),
  };
});
