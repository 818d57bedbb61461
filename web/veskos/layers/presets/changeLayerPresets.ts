import { hasPart } from '../../../common/isEqual';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { deleteLayersLayerPresetDelete, putLayersLayerPresetApplyModify } from '../../api/endpoints/layers';
import { formatMessage } from '../../foundation/messages/lookup';
import { confirmPresets, isStillListed } from './layerPresetList';
import { findLayerPreset, type LayerPreset } from './layerPresetStore';

/** Makes a change to a preset, if the device still has the one that the operator sees. */
export const changeIfListed = async (
  preset: LayerPreset,
  change: () => Promise<Failure | undefined>,
): Promise<Failure | string | undefined> =>
  (await isStillListed(preset)) ? change() : formatMessage({ id: 'preset-gone' });

/**
 * Gives a preset another name or colour. The request carries the whole preset, so it is looked up on its own device, and
 * what is not changed stays as it is there by now.
 */
export async function modifyLayerPresetGeneral(
  { layerPresetId, ...change }: Pick<LayerPreset, 'layerPresetId'> & Partial<LayerPreset['general']>,
  sn: string,
): Promise<Failure | undefined> {
  const found = findLayerPreset(sn, layerPresetId);
  if (!found) return failedReply('the preset is gone');
  const { sn: _, ...preset } = found;
  const body = [{ ...preset, general: { ...preset.general, ...change } }];
  return confirmPresets(sn, putLayersLayerPresetApplyModify(body, { sn }), (presets) =>
    presets.some(({ general, ...one }) => one.layerPresetId === layerPresetId && hasPart(general, change)),
  );
}

export const deleteLayerPresets = (presets: { layerPresetId: number }[], sn: string) =>
  confirmPresets(
    sn,
    deleteLayersLayerPresetDelete(presets, { sn }),
    (left) => !left.some((one) => presets.some(({ layerPresetId }) => layerPresetId === one.layerPresetId)),
  );

/**
 * Deletes the preset that the operator sees. One that others have deleted is gone already, but another one that has its
 * id by now stays.
 */
export async function deleteSeenPreset(preset: LayerPreset): Promise<Failure | string | undefined> {
  const { sn, layerPresetId } = preset;
  if (await isStillListed(preset)) return deleteLayerPresets([{ layerPresetId }], sn);
  return findLayerPreset(sn, layerPresetId) && formatMessage({ id: 'preset-gone' });
}
