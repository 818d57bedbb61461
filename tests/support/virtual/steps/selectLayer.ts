import { isStacked } from '../../../../simulator/model/layers/findLayers';
import { getScreenLayers } from '../../../../web/veskos/device/layerRules/layerLookup';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { activateScreen } from '../../../../web/veskos/layers/actions/activateScreen';
import { selectLayers } from '../../../../web/veskos/layers/actions/selectLayers';
import type { EditorLayer } from '../../../../web/veskos/layers/editorTypes';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { listComponents } from '../../../../web/veskos/layers/osd/listComponents';
import { readShare } from '../../readShare';
import { MAIN } from '../../showBench';
import type { Stage } from '../Stage';

const { PGM, PVW } = RegionFlag;

/**
 * Selects a layer of "Main" by a click: one of the preview or, while that is edited, of the programme. Only a layer that
 * suits what the operator is about to do can be chosen.
 */
export function selectLayer(
  { lots, wish, note }: Stage,
  region = PVW,
  suits: (layer: EditorLayer) => boolean = () => true,
): EditorLayer | undefined {
  activateScreen({ guid: MAIN, sceneType: region });
  const layers = getScreenLayers(MAIN, useEditorStore.getState().layerList, [region]);
  const layer = lots.pick(layers.filter((one) => one.enable && isStacked(one as never) && suits(one)));
  if (!layer) return undefined;
  note(`   ${region === PGM ? 'programme' : 'preview'} "${layer.general.name}" ${layer.sn} ${layer.layerId}`);
  selectLayers([{ sn: layer.sn, id: layer.layerId }]);
  wish('select', [`${layer.sn} ${layer.layerId}`]);
  return layer;
}

/** The region whose layers can be edited just now: the programme while PGM EDIT is on, or the preview. */
export function pickRegion({ lots }: Stage) {
  const main = useEditorStore.getState().screenListModel.find(({ guid }) => guid === MAIN);
  return readShare(main)?.pgmEdit === OnOff.on && lots.below(2) ? PGM : PVW;
}

/** Selects a layer unless there is a selection already. */
export function haveSelection(stage: Stage): void {
  if (useEditorStore.getState().selectedLayerData.length === 0) selectLayer(stage);
}

/** Selects the first part of the first text that lies over the programme of "Main". */
export function selectText(): void {
  activateScreen({ guid: MAIN, sceneType: PGM });
  const layers = getScreenLayers(MAIN, useEditorStore.getState().layerList, [PGM]);
  const text = layers.find((one) => one.enable && listComponents(one).length > 0);
  const [part] = text ? listComponents(text) : [];
  if (!text || !part) return;
  selectLayers([{ sn: text.sn, id: text.layerId }]);
  useEditorStore.getState().setSelectedComponentIds([part.componentId]);
}
