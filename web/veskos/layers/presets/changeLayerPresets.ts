import { hasPart } from '../../../common/isEqual';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { deleteLayersLayerPresetDelete, putLayersLayerPresetApplyModify } from '../../api/endpoints/layers';
import { formatMessage } from '../../foundation/messages/lookup';
import { confirmPresets, isStillListed } from './layerPresetList';
import { findLayerPreset, type LabelColor, type LayerPreset } from './layerPresetStore';

/** Makes a change to a preset, if the device still has the one that the operator sees. */
export const changeIfListed = async (
  preset: LayerPreset,
  change: () => Promise<Failure | undefined>,
): Promise<Failure | string | undefined> =>
  (await isStillListed(preset)) ? change() : formatMessage({ id: 'preset-gone' });

/**
 * Gives a preset another name or colour. The request carries the whole preset, so it is looked up on its own device.
 */
export async function modifyLayerPresetGeneral(
  { layerPresetId, name, color }: { layerPresetId: number; name: string; color: LabelColor },
  sn: string,
): Promise<Failure | undefined> {
  const found = findLayerPreset(sn, layerPresetId);
  if (!found) return failedReply('the preset is gone');
  const { sn: _, ...preset } = found;
  const body = [{ ...preset, general: { ...preset.general, name, labelColor: color } }];
  return confirmPresets(sn, putLayersLayerPresetApplyModify(body, { sn }), (presets) =>
    presets.some(
      ({ general, ...one }) => one.layerPresetId === layerPresetId && hasPart(general, { name, labelColor: color }),
    ),
  );
}

export const deleteLayerPresets = (presets: { layerPresetId: number }[], sn: string) =>
  confirmPresets(
    sn,
    deleteLayersLayerPresetDelete(presets, { sn }),
    (left) => !left.some((one) => presets.some(({ layerPresetId }) => layerPresetId === one.layerPresetId)),
  );
