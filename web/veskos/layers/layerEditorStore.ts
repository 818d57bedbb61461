import { create, type StoreApi } from 'zustand';
import type { RegionFlag } from '../foundation/enums/deviceData';
import type { EditorAttrKind, SceneSettingOption } from '../foundation/enums/editor';
import type { SwitchEffectType } from '../foundation/enums/presets';
import type { OnOff } from '../foundation/enums/screen';
import type { DeviceRecord } from '../foundation/types/device';
import type { DeviceKey, OnDevice } from '../foundation/types/deviceKey';
import type { IpcDecodeInfo } from '../foundation/types/ipCamera';
import type { SwitchEffect } from '../foundation/types/preset';
import type { ActivatedScreen, ScreenBlockage, ScreenRecord } from '../foundation/types/screenRecord';
import type {
  EditorLayer,
  HotBackupMutex,
  LayoutCell,
  ScreenBlock,
  ScreenResourceGroup,
  SelectScreensModel,
} from './editorTypes';

/**
 * The part of the editor's state that the command worker gets a copy of. All of it is plain data, which can be sent to
 * another thread.
 */
export interface EditorModel {
  /**
   * The layers of all devices of the project. The list follows the devices' `layerList` sections, so change it with
   * `changeLayerModel`.
   */
  layerList: readonly EditorLayer[];
  /**
   * The records of the selected layers, in the order of `selectedLayerIdData`. A layer that has not been reported yet
   * is missing here.
   */
  selectedLayerData: readonly EditorLayer[];
  switchEffect: SwitchEffect;
  isTBarStart: boolean;
  /** The screens that can show layers: a part of `allScreen` in the screen store, with the same records. */
  screenListModel: readonly ScreenRecord[];
  screenEditSelectEdit: SelectScreensModel;
  /** The guids of the screens on the canvas. */
  viewScreenList: readonly string[];
  enableSwap: OnOff;
  activatedScreen: ActivatedScreen | undefined;
  /**
   * How many layer places each screen has, and how many are in use. The list follows the devices' `screenResources`
   * sections.
   */
  screenResourceModel: readonly ScreenResourceGroup[];
  /** Whether the operator has locked all screens against edits. */
  screenSenseLock: boolean;
  sceneSettingCheckbox: readonly SceneSettingOption[];
  curEditorAttr: EditorAttrKind;
  loadToState: RegionFlag;
}

interface EditorFields extends EditorModel {
  selectedLayerIdData: readonly DeviceKey[];
  /** The selected boxes of an OSD layer. */
  selectedComponentIds: readonly number[];
  activatedScreenData: ScreenRecord | undefined;
  activeScreenDeviceInfo: readonly DeviceRecord[];
  /** The cell over which a source is held. A layer that a key of the desk makes meanwhile fills it. */
  rectBounding: LayoutCell | undefined;
  screensBlockage: readonly ScreenBlockage[];
  screenBlockList: readonly ScreenBlock[];
  tbarPercent: number;
  /**
   * The state of an IP camera, as its device tells it. The window about the camera is open as long as this is there.
   */
  ipcDecodeInfo: OnDevice<IpcDecodeInfo> | undefined;
  /** The serial numbers of the devices on which this console plays key frames. */
  keyFrameList: readonly string[];
  hotBackupMutexData: readonly HotBackupMutex[];
}

// The values of four enumerations. This store imports nothing but types, so it cannot name their members.
const FADE: SwitchEffectType.FADE = 1;
const ON: OnOff.on = 1;
const LAYER_ATTR: EditorAttrKind.LayerAttr = 0;
const PVW: RegionFlag.PVW = 4;

const INITIAL_FIELDS: EditorFields = {
  layerList: [],
  selectedLayerData: [],
  switchEffect: { time: 500, type: FADE },
  isTBarStart: false,
  screenListModel: [],
  screenEditSelectEdit: { selectScreenslist: [] },
  viewScreenList: [],
  enableSwap: ON,
  activatedScreen: undefined,
  screenResourceModel: [],
  screenSenseLock: false,
  sceneSettingCheckbox: ['screenView' as SceneSettingOption.screenView],
  curEditorAttr: LAYER_ATTR,
  loadToState: PVW,
  selectedLayerIdData: [],
  selectedComponentIds: [],
  activatedScreenData: undefined,
  activeScreenDeviceInfo: [],
  rectBounding: undefined,
  screensBlockage: [],
  screenBlockList: [],
  tbarPercent: 0,
  ipcDecodeInfo: undefined,
  keyFrameList: [],
  hotBackupMutexData: [],
};

export type LayerEditorState = EditorFields & ReturnType<typeof createSetters> & ReturnType<typeof createLayerSetters>;

/** The working state of the layer editor. Several fields at once are written with `setState`. @owner stores */
export const useEditorStore = create<LayerEditorState>((set, get, api) => ({
  ...INITIAL_FIELDS,
  ...createSetters(set, get),
  ...createLayerSetters(set, get, letLayersWait(api)),
}));

function createSetters(set: (fields: Partial<EditorFields>) => void, get: () => EditorFields) {
  /** Makes the function that sets one field. Subscribers are not called when the value stays the same. */
  const setter =
    <Key extends keyof EditorFields>(key: Key) =>
    (value: EditorFields[Key]): void => {
      if (get()[key] !== value) set({ [key]: value });
    };

  return {
    setSelectedLayerIdData: (ids: readonly DeviceKey[]) => set(select(get(), get().layerList, ids)),
    setSelectedComponentIds: setter('selectedComponentIds'),
    setSwitchEffect: setter('switchEffect'),
    setEnableSwap: setter('enableSwap'),
    setActivatedScreen: setter('activatedScreen'),
    setScreenSenseLock: setter('screenSenseLock'),
    setRectBounding: setter('rectBounding'),
    setSettingCheckbox: setter('sceneSettingCheckbox'),
    setCurEditorAttr: setter('curEditorAttr'),
    setKeyFrameList: setter('keyFrameList'),
    setIpcDecodeInfo: setter('ipcDecodeInfo'),
    setHotBackupMutexData: setter('hotBackupMutexData'),
  };
}

function createLayerSetters(
  set: (fields: Partial<EditorFields>) => void,
  get: () => EditorFields,
  { writeUnheard, tell }: ReturnType<typeof letLayersWait>,
) {
  return {
    /**
     * Replaces the list of layers. Only `followDeviceLayers` calls it; all others change the devices' sections. A
     * selected layer that is gone leaves the selection. Subscribers hear of it by `tellOfLayers`.
     */
    setLayerList(layerList: readonly EditorLayer[]) {
      const { selectedLayerIdData: ids, selectedLayerData: shown } = get();
      const remaining = ids.filter((key) => findLayer(layerList, key) || !findLayer(shown, key));
      writeUnheard(() => set({ layerList, ...select(get(), layerList, remaining) }));
    },
    /** Notes what screens are busy with. Subscribers hear of it by `tellOfLayers`, too. */
    setScreenBlockList: (screenBlockList: readonly ScreenBlock[]) => writeUnheard(() => set({ screenBlockList })),
    tellOfLayers: tell,
  };
}

/**
 * Lets the subscribers of a store hear of several writes at once. Many reports about layers may come together, and all
 * views would compare what they show after each of them. The next ordinary write tells of those before it too.
 */
function letLayersWait<State>(store: StoreApi<State>) {
  const listeners = new Set<(now: State, before: State) => void>();
  let isUnheard = false;
  /** The state that the subscribers know, while there is something that they have not heard of. */
  let known: { state: State } | undefined;

  function tell(): void {
    const before = known?.state;
    known = undefined;
    if (before !== undefined) for (const listener of listeners) listener(store.getState(), before);
  }

  store.subscribe((_now, before) => {
    known ??= { state: before };
    if (!isUnheard) tell();
  });
  store.subscribe = (listener) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  return {
    tell,
    writeUnheard(write: () => void): void {
      isUnheard = true;
      write();
      isUnheard = false;
    },
  };
}

const findLayer = (layers: readonly EditorLayer[], { sn, id }: DeviceKey) =>
  layers.find((layer) => layer.layerId === id && layer.sn === sn);

/**
 * Gives the ids of a selection together with their records. Both are stored in one step, so that no subscriber sees
 * them disagree.
 */
function select(old: EditorFields, layerList: readonly EditorLayer[], ids: readonly DeviceKey[]) {
  const records = ids.flatMap((key) => findLayer(layerList, key) ?? []);
  return {
    selectedLayerIdData: keepIfSameItems(old.selectedLayerIdData, ids),
    selectedLayerData: keepIfSameItems(old.selectedLayerData, records),
  };
}

const keepIfSameItems = <Item>(old: readonly Item[], next: readonly Item[]) =>
  old.length === next.length && old.every((item, at) => item === next[at]) ? old : next;
