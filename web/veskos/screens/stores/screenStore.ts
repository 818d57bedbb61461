import { create } from 'zustand';
import type { EdgeSide, ScreenType, SpliceMode } from '../../foundation/enums/screen';
import type { ScreenGroupOrder } from '../../foundation/layout/screenGroupOrder';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput, NormalScreenGroup, SuperScreenGroup } from '../../foundation/types/screen';
import type { CreationKey, EmptyScreenEntry, ScreenListItem, ScreenRecord } from '../../foundation/types/screenRecord';

/** Outputs that are shown in place of the reported ones until the devices have answered. */
export interface MosaicDraft {
  outputList: readonly OnDevice<MosaicOutput>[];
  template?: { row: number; col: number };
  /** The type that a new output gives the screen. */
  screenType?: ScreenType;
}

export type ScreenKind = 'screen' | 'superScreen';

export interface ScreenEditInfo {
  /** The guid of the screen, or nothing while one is being created. */
  id?: string;
  screenName: string;
  /** The serial numbers of the devices, or for a super screen the guids of its members. */
  selectedInfo: string[];
  screenType?: ScreenType;
  creationKey?: CreationKey;
}

/**
 * The fields that are derived from the devices' `screenList` sections. Nobody writes them: change a section with
 * `changeScreenShares`.
 */
interface DerivedFields {
  /** The normal screens, the oldest first. */
  normalScreenList: readonly NormalScreenGroup[];
  superScreenList: readonly SuperScreenGroup[];
  /** All screens: the normal ones, then the super screens. */
  allScreen: readonly ScreenRecord[];
  screenList: readonly ScreenListItem[];
  /** The screen of `selectedId`. */
  currentScreen: ScreenRecord | undefined;
  /** True when the selected device does NOT match the device of the screen's outputs. */
  versionMatch: boolean;
}

/** The state of the screen configuration page. */
interface PageFields {
  /** The chosen screen. It always exists, and `selectedDevice` always names devices of it. */
  selectedId: string;
  selectedDevice: readonly string[];
  selectedType: 'tabSelect' | 'canvasSelect';
  controlScreenList: readonly (Pick<ScreenListItem, 'id' | 'type' | 'deviceList'> & { domId: string })[];
  emptyScreens: readonly EmptyScreenEntry[];

  screenOrderData: ScreenGroupOrder | undefined;

  /** What the open dialog is for. This and `currentEditScreen` are set while it is open. */
  createScreenType: ScreenKind | undefined;
  currentEditScreen: ScreenEditInfo | undefined;

  screenLock: boolean;
  currentSpliceMode: SpliceMode;
  /** The selected outputs of the current screen, as they are now. */
  selectInterfaces: readonly OnDevice<MosaicOutput>[];
  /** The direction of the seams that are selected on the current screen, named by one of their sides. */
  seamSide: EdgeSide;
  /** The blending area that is chosen on the selected output. */
  currentAreaIndex: number;
  isSettingEdgeCompensation: boolean;
  isSettingEdgeFusion: boolean;
}

export interface ScreenFields extends DerivedFields, PageFields {
  /**
   * The super screens as the service has told them, also with members that are gone. Change them with
   * `changeSuperScreens`.
   */
  reportedSuperScreens: readonly SuperScreenGroup[];
  /** The outputs that are drawn ahead, by the guid of their screen. */
  mosaicDrafts: Readonly<Record<string, MosaicDraft | undefined>>;
  fetchingScreenListCount: number;
  /** The failover states of the devices' shares of screens, by `screenStatusKey`. */
  screenBrixsData: Readonly<Record<string, unknown>>;
}

type Setters<Key extends keyof PageFields> = { [Field in Key as `set${Capitalize<Field>}`]: Setter<Field> };
type Setter<Field extends keyof PageFields> = (value: PageFields[Field]) => void;

export type ScreenState = ScreenFields &
  Setters<
    | 'selectedDevice'
    | 'controlScreenList'
    | 'currentEditScreen'
    | 'currentSpliceMode'
    | 'screenLock'
    | 'isSettingEdgeCompensation'
    | 'isSettingEdgeFusion'
  > & { setEmptyScreens(list: readonly EmptyScreenEntry[], droppedGuids?: readonly string[]): void };

const INITIAL_FIELDS: ScreenFields = {
  normalScreenList: [],
  superScreenList: [],
  reportedSuperScreens: [],
  mosaicDrafts: {},
  fetchingScreenListCount: 0,
  screenBrixsData: {},

  allScreen: [],
  screenList: [],
  currentScreen: undefined,
  versionMatch: false,

  selectedId: '',
  selectedDevice: [],
  selectedType: 'tabSelect',
  controlScreenList: [],
  emptyScreens: [],

  screenOrderData: undefined,

  createScreenType: undefined,
  currentEditScreen: undefined,

  screenLock: false,
  currentSpliceMode: 0 satisfies SpliceMode.topology,
  selectInterfaces: [],
  seamSide: -1 satisfies EdgeSide.none,
  currentAreaIndex: 0,
  isSettingEdgeCompensation: false,
  isSettingEdgeFusion: false,
};

/** The screens of the open project. */
export const useScreenStore = create<ScreenState>((set) => {
  const setter =
    <Field extends keyof PageFields>(field: Field): Setter<Field> =>
    (value) =>
      set((state) => (state[field] === value ? state : { [field]: value }));

  return {
    ...INITIAL_FIELDS,
    setSelectedDevice: setter('selectedDevice'),
    setControlScreenList: setter('controlScreenList'),
    setCurrentEditScreen: setter('currentEditScreen'),
    setCurrentSpliceMode: setter('currentSpliceMode'),
    setScreenLock: setter('screenLock'),
    setIsSettingEdgeCompensation: setter('isSettingEdgeCompensation'),
    setIsSettingEdgeFusion: setter('isSettingEdgeFusion'),
    setEmptyScreens: (list, droppedGuids = []) =>
      set({ emptyScreens: list.filter(({ guid }) => !droppedGuids.includes(guid)) }),
  };
});

/** A screen as the page knows it now. */
export const readScreen = (guid: string | undefined): ScreenRecord | undefined =>
  useScreenStore.getState().allScreen.find((screen) => screen.guid === guid);
