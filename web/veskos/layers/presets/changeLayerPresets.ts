import { isEqual } from '../../../common/isEqual';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { deleteLayersLayerPresetDelete, putLayersLayerPresetApplyModify } from '../../api/endpoints/layers';
import { formatMessage } from '../../foundation/messages/lookup';
import { reloadLayerPresets, thenReload } from './layerPresetList';
import { findLayerPreset, type LabelColor, type LayerPreset } from './layerPresetStore';

interface PresetChange {
  layerPresetId: number;
  name: string;
  color: LabelColor;
}

/**
 * Makes a change to a preset, if the device still has the one that the operator sees. Another console may have deleted
 * it, and its id may name a new one by now. No report tells of that, so the list is read first.
 */
export async function changeIfListed(
  preset: LayerPreset,
  change: () => Promise<Failure | undefined>,
): Promise<Failure | string | undefined> {
  await reloadLayerPresets();
  const now = findLayerPreset(preset.sn, preset.layerPresetId);
  const isSame = now !== undefined && isEqual(now, { ...preset, general: now.general });
  return isSame ? change() : formatMessage({ id: 'preset-gone' });
}

/**
 * Gives a preset another name or colour. The request carries the whole preset, so it is looked up on its own device.
 */
export async function modifyLayerPresetGeneral(
  { layerPresetId, name, color }: PresetChange,
  sn: string,
): Promise<Failure | undefined> {
  const found = findLayerPreset(sn, layerPresetId);
  if (!found) return failedReply('the preset is gone');
  const { sn: _, ...preset } = found;
  const body = [{ ...preset, general: { ...preset.general, name, labelColor: color } }];
  return thenReload(putLayersLayerPresetApplyModify(body, { sn }));
}

export const deleteLayerPresets = (presets: { layerPresetId: number }[], sn: string) =>
  thenReload(deleteLayersLayerPresetDelete(presets, sn));
