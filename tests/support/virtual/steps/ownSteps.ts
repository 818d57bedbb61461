// What the operator does on the page itself.

import { useDeviceListStore } from '../../../../web/veskos/api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../../../web/veskos/api/stores/projectDevices';
import { getScreenLayers, isBackgroundLayer, isVideoLayer } from '../../../../web/veskos/device/layerRules/layerLookup';
import { getZOrderDisabledItems } from '../../../../web/veskos/device/layerRules/layerStack';
import { closeProject, openProject } from '../../../../web/veskos/device/project/projectActions';
import { HOLDS, isOnAny } from '../../../../web/veskos/device/screenRules/commonState';
import { saveSourceBackup } from '../../../../web/veskos/device/settings/changeSourceBackup';
import { SourceBackupRole } from '../../../../web/veskos/device/sources/backupPairRules';
import { sourceTabAtom } from '../../../../web/veskos/device/sources/sourceTabs';
import { chooseOnAir } from '../../../../web/veskos/devices/sourceBackup/pairChanges';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import {
  LayerSourceType,
  PictureType,
  LayerSourceTabLabel as Tab,
} from '../../../../web/veskos/foundation/enums/source';
import { changeInBatch } from '../../../../web/veskos/foundation/stores/changeBatch';
import { getSourceBackup, readDeviceInterfaceList } from '../../../../web/veskos/foundation/stores/readDeviceSections';
import { beginInputPick, inputKeyingSection, isKeyable } from '../../../../web/veskos/inputs/attributes/inputKeying';
import { activateScreen } from '../../../../web/veskos/layers/actions/activateScreen';
import { deleteSelectedLayers } from '../../../../web/veskos/layers/actions/deleteLayers';
import { isPreviewSeen } from '../../../../web/veskos/layers/actions/layerExchange';
import { sendLayerWindowChange } from '../../../../web/veskos/layers/actions/layerWindows';
import { orderSelectedLayer } from '../../../../web/veskos/layers/actions/orderLayer';
import { orderKeyFrameLayers, previewKeyFrames } from '../../../../web/veskos/layers/attributes/keyFrameSection';
import { keyingSection } from '../../../../web/veskos/layers/attributes/keyingSection';
import { endColourPick } from '../../../../web/veskos/layers/attributes/openColourPick';
import { beginColourPick } from '../../../../web/veskos/layers/attributes/pickKeyColour';
import { dropSourceOnScreen } from '../../../../web/veskos/layers/drop/dropSource';
import type { EditorLayer } from '../../../../web/veskos/layers/editorTypes';
import { layerHistoryAtom, undoLayerEdit } from '../../../../web/veskos/layers/history/layerHistory';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { dropOsd } from '../../../../web/veskos/layers/osd/dropOsd';
import { addFonts } from '../../../../web/veskos/layers/osd/osdFonts';
import { findPreset, presetsAtom } from '../../../../web/veskos/scenes/list/presets';
import { chooseLoadTarget } from '../../../../web/veskos/scenes/load/loadObstacles';
import { loadPresetFromList } from '../../../../web/veskos/scenes/load/loadPresetFromList';
import { listLoads } from '../../../../web/veskos/scenes/load/PresetLoad';
import { closePresetDialog, presetDialogAtom } from '../../../../web/veskos/scenes/panel/presetDialog';
import { createPresetForm } from '../../../../web/veskos/scenes/save/presetForm';
import { savePreset } from '../../../../web/veskos/scenes/save/savePreset';
import { pressBlack, pressFreeze } from '../../../../web/veskos/scenes/switching/holdScreens';
import { moveTBar } from '../../../../web/veskos/scenes/switching/moveTBar';
import { setScreenPgmEdit } from '../../../../web/veskos/scenes/switching/pgmEdit';
import {
  cutScreens,
  matchProgramme,
  takeWithProjectEffect,
} from '../../../../web/veskos/scenes/switching/switchScreens';
import { findScreens } from '../../../../web/veskos/scenes/switching/switchTargets';
import { createScreen } from '../../../../web/veskos/screens/lifecycle/createScreen';
import { deleteScreens } from '../../../../web/veskos/screens/lifecycle/deleteScreens';
import { renameScreen } from '../../../../web/veskos/screens/lifecycle/renameScreen';
import { changeOutputs, type ScreenOutput } from '../../../../web/veskos/screens/mosaic/changeOutputs';
import { useScreenStore } from '../../../../web/veskos/screens/stores/screenStore';
import { isMadeScreen } from '../../randomShow';
import { A, B, MAIN } from '../../showBench';
import type { Stage, StepTable } from '../Stage';
import { HAND_STEPS } from './handSteps';
import { pickRegion, selectLayer } from './selectLayer';

const { PVW } = RegionFlag;
const PREVIEW = { guid: MAIN, sceneType: PVW };
/** The prepared texts that hold words, and not only a clock. */
const WORDY_TEXTS = [1, 3];

type Act = (stage: Stage) => unknown;

/**
 * Makes steps of the mouse, which lets go of what it holds, and whose click leaves the field in which was typed. A
 * dialog has to be closed before anything else can be clicked.
 */
const byMouse = (steps: Record<string, Act>): StepTable =>
  Object.fromEntries(
    Object.entries(steps).map(([name, act]) => [
      name,
      (stage) => {
        stage.panels.letGo();
        stage.panels.leaveField();
        if (name !== 'confirmSave') closePresetDialog();
        return act(stage);
      },
    ]),
  );

/** The save that was confirmed in the dialog and has no answer yet. */
let confirming: Promise<unknown> | undefined;
export const isConfirmingSave = () => confirming !== undefined;

/** Selects a layer of the preview, as by a click, and acts on it. */
const onLayer =
  (act: (stage: Stage, layer: EditorLayer) => unknown, suits?: (layer: EditorLayer) => boolean) => (stage: Stage) => {
    const layer = selectLayer(stage, PVW, suits);
    return layer && stage.wish('edit', act(stage, layer));
  };

/** Works on what is selected. Without that, the button is grey. A background that is off has nothing to delete. */
const onSelected = (act: Act) => (stage: Stage) =>
  useEditorStore.getState().selectedLayerData.some((layer) => !isBackgroundLayer(layer) || layer.enable)
    ? stage.wish('edit', act(stage))
    : undefined;

/** Moves the selected layer before or behind others, as far as that button is not grey. */
function order({ lots, wish }: Stage): Promise<boolean> | undefined {
  const { selectedLayerData: layers, layerList } = useEditorStore.getState();
  const params = lots.order();
  if (layers.length !== 1 || getZOrderDisabledItems(layers, layerList).includes(params)) return undefined;
  return wish('edit', orderSelectedLayer(params));
}

function drop({ lots, wish }: Stage, sn: string, layer?: EditorLayer) {
  const source = { sn, ...lots.source(), name: '', width: 1920, height: 1080 };
  const point = layer?.window ?? lots.window(sn);
  return wish('create', dropSourceOnScreen(source, { ...PREVIEW, point, layer: layer && { sn, id: layer.layerId } }));
}

/** Shows a text or a picture over the programme, which is possible while that can be edited. */
function dropOverProgramme({ lots, wish }: Stage, sourceType: LayerSourceType, sourceId: number, sn = lots.device()) {
  const source = { sn, sourceId, sourceType, name: '', width: 1440, height: 240 };
  const place = { guid: MAIN, sceneType: RegionFlag.PGM as const, point: { x: 5 * lots.below(9), y: 5 } };
  return wish('edit', wish('create', dropOsd(source, place)));
}

/** Whether the page has the screen, and buttons for it. Without its devices it has none. */
const isMainShown = () => useEditorStore.getState().screenListModel.some(({ guid }) => guid === MAIN);

/** Moves an output to this height, or a little lower if it lies there already. */
const toHeight = (output: ScreenOutput, y: number) => ({
  ...output,
  pos: { ...output.pos, y: output.pos.y === y ? y + 2 : y },
});

async function dragLayer({ lots }: Stage, { sn, layerId }: EditorLayer): Promise<void> {
  for (const phase of ['move', 'move', 'stop'] as const) {
    sendLayerWindowChange({ phase, data: [{ sn, layerId, window: lots.window(sn) }] });
    if (phase === 'move') await new Promise((resolve) => setTimeout(resolve, 10));
  }
}

/** Whether a preset was saved. After a lost answer nobody may know, and the dialog says so. */
const isSaved = (failure: Awaited<ReturnType<typeof savePreset>>) =>
  typeof failure === 'object' && failure.isInDoubt ? undefined : !failure;

const MOUSE_STEPS = byMouse({
  create: (stage) => stage.wish('edit', drop(stage, stage.lots.device())),
  // On a logo, the source would fall through to the layer below, and select that.
  source: onLayer((stage, layer) => drop(stage, layer.sn, layer), isVideoLayer),
  move: onLayer(dragLayer),
  order: (stage) => selectLayer(stage) && order(stage),
  delete: onLayer(deleteSelectedLayers),
  undo({ wish }) {
    if (!layerHistoryAtom.get().canUndo) return undefined;
    wish('create');
    return wish('edit', undoLayerEdit());
  },

  save({ lots, wish }) {
    wish('create');
    const form = { ...createPresetForm(undefined), name: lots.name() };
    return wish('save', savePreset(form, {}).then(isSaved));
  },
  openSave: () => presetDialogAtom.set({ kind: 'save' }),
  /** Saves by the dialog that is open, for which a key of the desk may have named a preset to save over. */
  confirmSave({ wish }) {
    const target = presetDialogAtom.get();
    if (target?.kind !== 'save') return undefined;
    const old = findPreset(target.serial);
    const form = createPresetForm(old);
    wish('create');
    const saved = savePreset({ ...form, name: old?.name ?? form.name }, { serial: old?.serial, key: target.key });
    confirming = saved;
    const end = () => {
      confirming = undefined;
    };
    saved.then(end, end);
    return wish(
      'save',
      saved.then((failure) => {
        if (!failure) closePresetDialog();
        return isSaved(failure);
      }),
    );
  },
  load({ lots, wish }) {
    const region = lots.region();
    // The button of the target turns it to the other one.
    if (region !== useEditorStore.getState().loadToState) chooseLoadTarget(region);
    const { serial } = lots.pick(presetsAtom.get()) ?? { serial: 1 };
    const [loading, ...waiting] = listLoads();
    // Who asks for the very preset that is being loaded has nothing left to wish for.
    const isUnderWay = loading?.wanted.serial === serial && loading.wanted.region === region && waiting.length === 0;
    const loaded = changeInBatch(() => loadPresetFromList(serial));
    return isUnderWay ? loaded : wish('load', loaded);
  },
  cut: ({ wish }) => wish('cut', changeInBatch(cutScreens)),
  take: ({ wish }) => wish('take', changeInBatch(takeWithProjectEffect)),
  match: ({ wish }) => wish('match', changeInBatch(matchProgramme)),
  tbar({ lots, wish }) {
    const from = useEditorStore.getState().tbarPercent;
    const to = lots.pick([0, 60, 100, 100]) ?? 0;
    return from === to
      ? undefined
      : wish(
          'tbar',
          changeInBatch(() => moveTBar({ from, to })),
        );
  },
  freeze: ({ wish }) => wish('freeze', changeInBatch(pressFreeze)),
  black: ({ wish }) => wish('black', changeInBatch(pressBlack)),

  mosaic({ lots, wish }) {
    wish('mosaic');
    const y = lots.below(50) * 2;
    return changeOutputs(MAIN, (outputs) => outputs.map((output) => toHeight(output, y)));
  },
  /** Moves one output of several. */
  moveOutput({ lots, wish }) {
    wish('mosaic');
    const [place, y] = [lots.below(4), lots.below(50) * 2];
    return changeOutputs(MAIN, (outputs) =>
      outputs.map((one, at) => (at === place % outputs.length ? toHeight(one, y) : one)),
    );
  },
  createScreen({ lots, wish }) {
    const { deviceList } = useDeviceListStore.getState();
    // The dialog offers the devices of the project.
    const members = [A, B].filter((sn) => deviceList.some((one) => one.sn === sn));
    if (members.length === 0) return undefined;
    wish('create');
    return createScreen({ kind: 'screen', name: lots.name(), members });
  },
  renameScreen: ({ lots }) => (isMainShown() ? renameScreen(MAIN, `Main ${lots.below(1000)}`) : undefined),
  deleteScreen: ({ lots }) =>
    deleteScreens([lots.pick(useScreenStore.getState().allScreen.filter(isMadeScreen))?.guid ?? '']),

  /** Begins to pick the colour of a key, during which the device shows a cursor in the picture. */
  pickColour: onLayer(
    (_, layer) => {
      // The section of another layer ends the pick in its own.
      endColourPick();
      beginColourPick(layer, () => {});
    },
    // The button is grey for the others.
    (layer) => keyingSection.setting?.findObstacle(layer) === undefined && !isPreviewSeen(layer),
  ),
  /** The same on an input. */
  pickInputColour({ lots }) {
    endColourPick();
    const sn = lots.device();
    const inputs = readDeviceInterfaceList(sn).map((one) => ({ ...one, sn }));
    const input = lots.pick(inputs.filter(isKeyable).filter(({ actualThumbTiming }) => actualThumbTiming.width > 0));
    if (input && inputKeyingSection.setting?.findObstacle(input) === undefined) beginInputPick(input, () => {});
  },
  endPick: () => endColourPick(),
  previewKeyFrames() {
    const layers = getScreenLayers(MAIN, useEditorStore.getState().layerList, [PVW]);
    return previewKeyFrames(orderKeyFrameLayers(layers.filter(({ keyFrame }) => keyFrame.enable)));
  },
  dropText: (stage) => dropOverProgramme(stage, LayerSourceType.textOSD, stage.lots.pick(WORDY_TEXTS) ?? 0),
  dropPicture(stage) {
    const sn = stage.lots.device();
    const pictures = stage.device(sn).pictureList.filter(({ pictureObj }) => pictureObj.type === PictureType.OSD);
    return dropOverProgramme(stage, LayerSourceType.pictureOSD, stage.lots.pick(pictures)?.pictureId ?? 0, sn);
  },
  /** Puts the main source of a backup pair on air, or the other one. */
  chooseBackup({ lots }) {
    const sn = lots.device();
    const pair = getSourceBackup(sn)?.backup[0];
    const role = lots.below(2) ? SourceBackupRole.main : SourceBackupRole.backup;
    return pair && saveSourceBackup(sn, chooseOnAir(pair, role));
  },
  addFonts({ lots }) {
    const sn = lots.device();
    const files = [1, 2].map(() => new File(['OTTO'], `${lots.name()}.otf`));
    return useDeviceListStore.getState().deviceList.some((one) => one.sn === sn) ? addFonts(sn, files) : undefined;
  },
  sourceTab: ({ lots }) => sourceTabAtom.set(lots.below(2) ? Tab.InputSource : Tab.LogoPicture),
  /** Chooses the preview or the programme, on which keys and tools then work. */
  region: ({ lots }) => activateScreen({ guid: MAIN, sceneType: lots.region() }),
  select: (stage) => void selectLayer(stage, pickRegion(stage)),
  /** Opens or closes the programme for editing, by the button that shows which of the two it is now. */
  pgmEdit({ lots, wish }) {
    const [isWanted, [main]] = [lots.below(3) > 0, findScreens([MAIN])];
    return !main || isOnAny(main, HOLDS.pgmEdit) === isWanted
      ? undefined
      : wish('pgmEdit', setScreenPgmEdit(MAIN, isWanted));
  },
  /** Closes the project, and opens it again at once or after a moment. */
  reopenProject({ lots, later }) {
    const identify = useProjectDeviceStore.getState().project?.identify;
    closeProject();
    if (identify) later(lots.pick([0, 200]) ?? 0, () => openProject(identify));
  },
  /** Works with the keyboard on what is selected, wherever that may lie by now. */
  deleteSelected: onSelected(deleteSelectedLayers),
  orderSelected: order,
});

export const OWN_STEPS: StepTable = { ...MOUSE_STEPS, ...HAND_STEPS };
