import { type Failure, failedReply } from '../../api/client/serviceReply';
import { deleteLayersLayerPresetDelete, putLayersLayerPresetApplyModify } from '../../api/endpoints/layers';
import { thenReload } from './layerPresetList';
import { findLayerPreset, type LabelColor } from './layerPresetStore';

interface PresetChange {
  layerPresetId: number;
  name: string;
  color: LabelColor;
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
