import { useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { changeIfListed, deleteSeenPreset, modifyLayerPresetGeneral } from '../../layers/presets/changeLayerPresets';
import { LAYER_PRESET_ITEM_NAMES } from '../../layers/presets/layerPresetItems';
import type { LayerPreset } from '../../layers/presets/layerPresetStore';
import { readPresetLimits } from '../../layers/presets/presetFeatures';
import { findPresetNameFlaw } from '../../layers/presets/saveLayerPreset';
import { PresetNameField } from '../../scenes/panel/PresetNameField';
import { LabelColorChoice } from './LabelColorChoice';
import { PresetItemButtons } from './PresetItemButtons';

interface DialogProps {
  preset: LayerPreset;
  onClose(): void;
}

/** Shows what a preset keeps. Its name and label colour can be changed. */
export function EditLayerPresetDialog({ preset, onClose }: DialogProps) {
  const formatMessage = useFormatMessage();
  const { sn, layerPresetId, general } = preset;
  useProjectEnd([sn], onClose);
  const { colorOptions } = readPresetLimits(useDeviceSection(sn, DeviceStoreKey.xml));
  const [name, setName] = useState(general.name);
  const [color, setColor] = useState(general.labelColor);
  const flawId = name.trim() ? findPresetNameFlaw(sn, name, general.name) : 'confit-name-empty-error';
  const flaw = flawId && formatMessage({ id: flawId });
  return (
    <ActionDialog
      titleId="layer-preset-edit"
      okId="common-action-save"
      obstacle={flaw}
      act={() => {
        const change = {
          ...(name !== general.name && { name: name.trim() }),
          ...(color !== general.labelColor && { labelColor: color }),
        };
        return changeIfListed(preset, () => modifyLayerPresetGeneral({ layerPresetId, ...change }, sn));
      }}
      onClose={onClose}
    >
      {(submit) => (
        <>
          <PresetNameField value={name} flaw={flaw} onChange={setName} onEnter={submit} />
          <LabelColorChoice options={colorOptions} value={color} onChange={setColor} />
          <PresetItemButtons
            options={LAYER_PRESET_ITEM_NAMES.map((item) => ({
              name: item,
              isOn: Boolean(preset[item].enable),
              isDisabled: true,
            }))}
          />
        </>
      )}
    </ActionDialog>
  );
}

export function DeleteLayerPresetDialog({ preset, onClose }: DialogProps) {
  const formatMessage = useFormatMessage();
  const { sn, general } = preset;
  useProjectEnd([sn], onClose);
  return (
    <ActionDialog
      titleId="command-preset-delete"
      okId="delete"
      isDangerous
      act={() => deleteSeenPreset(preset)}
      onClose={onClose}
    >
      <p>{formatMessage({ id: 'layer-preset-delete-single' }, { name: general.name })}</p>
    </ActionDialog>
  );
}
