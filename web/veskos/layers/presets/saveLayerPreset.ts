import { type Failure, failedReply } from '../../api/client/serviceReply';
import { putLayersLayerPresetCreate } from '../../api/endpoints/layers';
import { nextUniqueName, normalizeName } from '../../device/texts/names';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { layerEditsSettled } from '../actions/editsUnderWay';
import { refTo } from '../actions/layerRefs';
import type { EditorLayer } from '../editorTypes';
import { rememberLooks } from '../history/returnLooks';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { buildPresetItems, type LayerPresetItemName } from './layerPresetItems';
import { confirmPresets, filterLayerPresetList } from './layerPresetList';
import { type LabelColor, useLayerPresetStore } from './layerPresetStore';

export interface LayerPresetForm {
  /** The name of the preset. Without one, the next free name is taken. */
  name: string;
  color: LabelColor;
  /** The operator's choice for each item that the device can keep of this layer. The others are not kept. */
  options: Partial<Record<LayerPresetItemName, boolean>>;
}

/** Lists the names of a device's presets, with those that were saved here and are not listed yet. */
const listNames = (sn: string | undefined) => [
  ...filterLayerPresetList(sn).map(({ general }) => ({ name: general.name })),
  ...useLayerPresetStore.getState().nameList.filter((pending) => pending.sn === sn),
];

export const nextLayerPresetName = (sn: string | undefined) =>
  nextUniqueName(listNames(sn), 'name', formatMessage({ id: 'layer-preset-name-prefix' }), ' ');

/** Finds what is wrong with a name. `ownName` is that of the preset itself, which it may keep. */
export function findPresetNameFlaw(sn: string | undefined, name: string, ownName?: string): MessageId | undefined {
  const wanted = normalizeName(name);
  if (ownName !== undefined && wanted === normalizeName(ownName)) return undefined;
  return listNames(sn).some((other) => normalizeName(other.name) === wanted) ? 'presets-name-conflict' : undefined;
}

/**
 * Saves the selected layer's look as a new preset of its device. Gives the failure if there is one, or the reason in the
 * operator's words.
 */
export async function saveLayerPresetFromSelection(form: LayerPresetForm): Promise<Failure | string | undefined> {
  const [selected, ...others] = useEditorStore.getState().selectedLayerData;
  if (!selected || others.length > 0) return failedReply('not exactly one layer is selected');
  const { sn, layerIdObj } = selected;
  const ref = refTo(selected);
  // The preset would hold another look than the one that the operator has seen.
  if (!(await layerEditsSettled([sn], [layerIdObj.screenGuid]))) return formatMessage({ id: 'preset-save-unsettled' });
  const [look] = rememberLooks([ref]);
  if (!look) return failedReply('the layer is gone');

  const items = buildPresetItems(fromScreenCorner(look.layer), look.cut, (item) => Boolean(form.options[item]));
  const pending = { sn, name: form.name.trim() || nextLayerPresetName(sn) };
  useLayerPresetStore.setState(({ nameList }) => ({ nameList: [pending, ...nameList] }));
  const preset = { ...items, general: { name: pending.name, labelColor: form.color } };
  const failure = await confirmPresets(sn, putLayersLayerPresetCreate([preset], { sn }), (presets) =>
    presets.some(({ general }) => general.name === pending.name),
  );
  if (failure) {
    useLayerPresetStore.setState(({ nameList }) => ({ nameList: nameList.filter((other) => other !== pending) }));
  }
  return failure;
}

/** Gives the layer with its place counted from the corner of the whole screen, as presets have it. */
function fromScreenCorner(layer: EditorLayer): EditorLayer {
  const { x, y } = findEditorScreen(layer.layerIdObj.screenGuid)?.mosaic.window ?? { x: 0, y: 0 };
  return { ...layer, window: { ...layer.window, x: layer.window.x - x, y: layer.window.y - y } };
}
