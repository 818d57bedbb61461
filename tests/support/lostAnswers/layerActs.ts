import { expect } from 'vitest';
import { findInterface } from '../../../web/veskos/device/timing/connectorLabel';
import { LayerTypeBit, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { AspectLock, LayerCopyType, LayerScaleMode, LayerZOrderType } from '../../../web/veskos/foundation/enums/layer';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { readDeviceLiveBkgSourceList } from '../../../web/veskos/foundation/stores/readDeviceSections';
import { beginInputPick } from '../../../web/veskos/inputs/attributes/inputKeying';
import { activateScreen } from '../../../web/veskos/layers/actions/activateScreen';
import { copyLayers } from '../../../web/veskos/layers/actions/copyLayers';
import { deleteLayers } from '../../../web/veskos/layers/actions/deleteLayers';
import { orderSelectedLayer } from '../../../web/veskos/layers/actions/orderLayer';
import { replaceLayerSource } from '../../../web/veskos/layers/actions/replaceLayerSource';
import { backgroundSwitchSection } from '../../../web/veskos/layers/attributes/backgroundSettings';
import { borderSection } from '../../../web/veskos/layers/attributes/borderSection';
import { cropSection } from '../../../web/veskos/layers/attributes/cropSection';
import {
  cutCurveSetting,
  cutFillSection,
  cutPlaceSection,
  invertCurve,
  resetCutLayer,
} from '../../../web/veskos/layers/attributes/cutFill';
import {
  COLOUR_SWITCH_SECTIONS,
  layerColourSection,
  opacitySection,
} from '../../../web/veskos/layers/attributes/effectSections';
import { flipSection } from '../../../web/veskos/layers/attributes/flipSection';
import { keyFrameSection } from '../../../web/veskos/layers/attributes/keyFrameSection';
import { keyingSection } from '../../../web/veskos/layers/attributes/keyingSection';
import { lockSelectedLayersAspect } from '../../../web/veskos/layers/attributes/layerAspect';
import { nameSetting, serialSetting } from '../../../web/veskos/layers/attributes/layerNames';
import { maskSection } from '../../../web/veskos/layers/attributes/maskSection';
import { endColourPick } from '../../../web/veskos/layers/attributes/openColourPick';
import { beginColourPick } from '../../../web/veskos/layers/attributes/pickKeyColour';
import { shadowSection } from '../../../web/veskos/layers/attributes/shadowSection';
import { threeDSection } from '../../../web/veskos/layers/attributes/threeDSection';
import { dropSourceOnScreen } from '../../../web/veskos/layers/drop/dropSource';
import type { EditorLayer } from '../../../web/veskos/layers/editorTypes';
import { capturePicture } from '../../../web/veskos/layers/gallery/capturePicture';
import { deletePictures } from '../../../web/veskos/layers/gallery/deletePictures';
import { renameGalleryPicture } from '../../../web/veskos/layers/gallery/renamePicture';
import { runLayerEdits } from '../../../web/veskos/layers/history/layerHistory';
import { useEditorStore } from '../../../web/veskos/layers/layerEditorStore';
import { applyLayerLayoutTemplate } from '../../../web/veskos/layers/layouts/applyLayerLayoutTemplate';
import { isCustomLayout, layerLayouts } from '../../../web/veskos/layers/layouts/layoutLibrary';
import { dropOnLiveBkg } from '../../../web/veskos/layers/liveBkg/dropOnLiveBkg';
import { enterEditLiveBKGMode, handleSlotActive } from '../../../web/veskos/layers/liveBkg/editLiveBkg';
import { isEditingLiveBkg, useLiveBkgEditStore } from '../../../web/veskos/layers/liveBkg/liveBkgEditStore';
import { initializeSlotList } from '../../../web/veskos/layers/liveBkg/liveBkgSlots';
import {
  deleteLiveBKGSource,
  renameLiveBKGSourceInList,
  saveLiveBKGConfig,
} from '../../../web/veskos/layers/liveBkg/saveLiveBkg';
import { findEditorScreen } from '../../../web/veskos/layers/lookups/findEditorScreen';
import { setLayersScaleMode } from '../../../web/veskos/layers/placement/scaleMode';
import { toggleLayersLock } from '../../../web/veskos/layers/placement/toggleLayersLock';
import { applyLayerPresetToLayers } from '../../../web/veskos/layers/presets/applyLayerPreset';
import { deleteLayerPresets, modifyLayerPresetGeneral } from '../../../web/veskos/layers/presets/changeLayerPresets';
import { filterLayerPresetList, reloadLayerPresets } from '../../../web/veskos/layers/presets/layerPresetList';
import { saveLayerPresetFromSelection } from '../../../web/veskos/layers/presets/saveLayerPreset';
import { selectOwnChoice } from '../../../web/veskos/screens/model/screenSelection';
import { drag, keyOf, select, shown } from '../liveLayers';
import { A, LEFT_WING, MAIN } from '../showBench';
import { type Acts, type Moment, set, type View } from './loseAnswers';

/** The layer "Keynote" of the preview, whatever it is called by now. */
const KEYNOTE = 98304;
const findLayer = () => {
  const layer = useEditorStore.getState().layerList.find(({ sn, layerId }) => sn === A && layerId === KEYNOTE);
  return [layer ?? expect.unreachable()];
};
/** Does this with one layer selected. */
const withLayer =
  (act: () => unknown, name = 'Presenter') =>
  () => {
    select(name);
    return act();
  };
const [monochrome, inverse] = COLOUR_SWITCH_SECTIONS;

const listLayouts = () => layerLayouts.atom.get().templates ?? [];
const ownLayout = () => listLayouts().findLast(isCustomLayout) ?? expect.unreachable();
const lastPreset = () => filterLayerPresetList(A).at(-1) ?? expect.unreachable();

const findRecord = (isMeant: (layer: EditorLayer) => boolean) => [
  useEditorStore.getState().layerList.find(isMeant) ?? expect.unreachable(),
];
const findCut = () => findRecord(({ fillId }) => Boolean(fillId));
const findBackground = () =>
  findRecord(
    ({ sn, layerIdObj: { type, sceneType, screenGuid } }) =>
      sn === A && type === LayerTypeBit.bkg && sceneType === RegionFlag.PVW && screenGuid === MAIN,
  );

/** Opens the third place for live backgrounds, and puts a source there. */
function editLiveBkg(sourceId: number): Promise<boolean> {
  selectOwnChoice([LEFT_WING]);
  activateScreen({ guid: LEFT_WING, sceneType: RegionFlag.PVW });
  if (!isEditingLiveBkg()) enterEditLiveBKGMode();
  const slot = initializeSlotList(LEFT_WING, findEditorScreen(LEFT_WING)?.type ?? 0, A).find(
    ({ serial }) => serial === 3,
  );
  if (slot) handleSlotActive(slot, LEFT_WING);
  const source = { sn: A, sourceId, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 };
  dropOnLiveBkg(source, { guid: LEFT_WING, point: { x: 10, y: 10 } });
  return saveLiveBKGConfig();
}
const lastLiveBkg = () => ({ sn: A, id: readDeviceLiveBkgSourceList(A).at(-1)?.id ?? 0 });

const isSelected = (name: string) => useEditorStore.getState().selectedLayerData[0]?.general.name === name;

/** What the operator changes on layers, and on the pictures and patterns that they are made from. */
export const LAYER_ACTS = {
  'PUT layers/border': set(borderSection, findLayer),
  'PUT layers/shadow': set(shadowSection, findLayer),
  'PUT layers/opacity': set(opacitySection, findLayer),
  'PUT layers/image-quality': set(layerColourSection, findLayer),
  'PUT layers/cutout': set(keyingSection, findLayer),
  'PUT layers/mask': set(maskSection, findLayer),
  'PUT layers/crop': set(cropSection, findLayer),
  'PUT layers/flip': set(flipSection, findLayer),
  'PUT layers/key-frame': set(keyFrameSection, findLayer),
  'POST layers/threed-enable': set(threeDSection, findLayer),
  'PUT layers/monochrome': set(monochrome ?? {}, findLayer),
  'PUT layers/inverse': set(inverse ?? {}, findLayer),
  'PUT layers/serial': () => serialSetting.set(findLayer(), (serial) => serial + 10),
  'PUT layers/select': () => select(isSelected('Keynote') ? 'Presenter' : 'Keynote'),
  'PUT layers/window': () => drag(['Presenter'], shown('Presenter').window.x + 16),
  'PUT layers/zorder': withLayer(() => orderSelectedLayer(LayerZOrderType.Top), 'Keynote'),
  'PUT layers/aspect-ratio': withLayer(() =>
    lockSelectedLayersAspect(shown('Presenter').aspectRatio.locked ? AspectLock.unlock : AspectLock.lock),
  ),
  'PUT layers/lock': withLayer(toggleLayersLock),
  'PUT layers/scale-mode': () => {
    const layers = [shown('Keynote')];
    return runLayerEdits(layers, [setLayersScaleMode(layers, LayerScaleMode.fullScreen)]);
  },
  'PUT layers/source': () =>
    replaceLayerSource(keyOf(shown('Keynote')), { sourceId: 3, sourceType: LayerSourceType.input }),
  'PUT layers/copy': withLayer(() => copyLayers(LayerCopyType.normal)),
  'DELETE layers': () => deleteLayers(useEditorStore.getState().selectedLayerIdData),
  'PUT layers/cut-fill-switch': set(cutFillSection, findLayer),
  'PUT layers/relative': set(cutPlaceSection, findCut),
  'PUT layers/curve': () => cutCurveSetting.set(findCut(), invertCurve),
  'PUT layers/reset-cut': () => resetCutLayer(findCut()[0] ?? expect.unreachable()),
  'PUT vexhub/video-station/data-change': () => select(isSelected('Keynote') ? 'Presenter' : 'Keynote'),
  'PUT layers/create': () =>
    dropSourceOnScreen(
      { sn: A, sourceId: 4, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 },
      { guid: MAIN, sceneType: RegionFlag.PVW, point: { x: 1200, y: 600 } },
    ),
  'PUT layers/switch': set(backgroundSwitchSection, findBackground),
  // A background that is deleted is switched off.
  'PUT vexhub/layers/switch': async () => {
    await backgroundSwitchSection.setting.set(findBackground(), () => OnOff.on);
    return deleteLayers(findBackground().map(keyOf));
  },
  'PUT layers/template/select': () => applyLayerLayoutTemplate(listLayouts()[0] ?? expect.unreachable()),
  'PUT layers/layer-preset/create': withLayer(() =>
    saveLayerPresetFromSelection({
      name: 'Soft',
      color: lastPreset().general.labelColor,
      options: { effectPreset: true },
    }),
  ),
  'PUT layers/layer-preset/apply-modify': () => {
    const { layerPresetId, general } = lastPreset();
    return modifyLayerPresetGeneral({ layerPresetId, name: `${general.name}+` }, A);
  },
  'PUT layers/layer-preset/apply': withLayer(() =>
    applyLayerPresetToLayers({ sn: A, layerPresetId: lastPreset().layerPresetId }),
  ),
  'DELETE layers/layer-preset/delete': () => deleteLayerPresets([lastPreset()], A),
  'PUT layers/template/create': () => layerLayouts.create({ sn: A, draft: listLayouts()[0] ?? expect.unreachable() }),
  'PUT layers/template': () =>
    layerLayouts.edit({
      sn: A,
      template: ownLayout(),
      draft: { ...ownLayout(), cellGap: 4 + (ownLayout().cellGap ?? 0) },
    }),
  'DELETE layers/template': () => layerLayouts.remove({ sn: A, templates: [ownLayout()] }),
  'POST interface/live-bkg/create': () => editLiveBkg(1),
  'POST interface/live-bkg/update': () =>
    editLiveBkg(useLiveBkgEditStore.getState().currentEditItem?.sourceList[0]?.id === 2 ? 1 : 2),
  'POST interface/live-bkg/general': () => renameLiveBKGSourceInList(lastLiveBkg(), 'Walk-in'),
  'DELETE interface/live-bkg': () => deleteLiveBKGSource([lastLiveBkg()]),
  'PUT picture/general': () => renameGalleryPicture(A, 3, 'Poster'),
  'POST picture/capture': () => capturePicture({ sn: A, interfaceId: 1 }, 'Still'),
  'DELETE picture': () => deletePictures(A, [3], { text: '', saysUse: true }),
  // The other rows find their layers by name.
  'PUT layers/general': () =>
    nameSetting.set(findLayer(), (general) => ({
      ...general,
      name: general.name === 'Keynote' ? 'Keynote 2' : 'Keynote',
    })),
} satisfies Acts;

function findKeyedInput() {
  const record = findInterface(A, 1);
  return record?.cutout ? { ...record, cutout: record.cutout } : expect.unreachable();
}

export const LAYER_MOMENTS = {
  'the cursor of a colour pick': {
    endpoint: 'PUT layers/cutout/color',
    put: () => beginColourPick(shown('Presenter'), () => undefined),
    takeOff: endColourPick,
    off: /"enable":0/,
  },
  'the cursor of a colour pick on an input': {
    endpoint: 'PUT interface/cutout/color',
    put: () => beginInputPick({ ...findKeyedInput(), sn: A }, () => undefined),
    takeOff: endColourPick,
    off: /"enable":0/,
  },
} satisfies Readonly<Record<string, Moment>>;

export const LAYER_VIEWS: readonly View[] = [
  { read: layerLayouts.atom.get, load: () => layerLayouts.load(A) },
  { read: () => filterLayerPresetList(A), load: reloadLayerPresets },
];
