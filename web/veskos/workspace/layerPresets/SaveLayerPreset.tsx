import { useEffect, useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { lasting } from '../../api/stores/terms';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { colon } from '../../foundation/messages/colon';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findDeviceBar } from '../../layers/lookups/editBars';
import type { LayerPresetItemName } from '../../layers/presets/layerPresetItems';
import { type LayerPreset, useLayerPresetStore } from '../../layers/presets/layerPresetStore';
import {
  LAYER_PRESET_DEFAULT_COLOR,
  readPresetFunctions,
  readPresetLimits,
  readUsualFunctions,
} from '../../layers/presets/presetFeatures';
import {
  findPresetNameFlaw,
  nextLayerPresetName,
  saveLayerPresetFromSelection,
} from '../../layers/presets/saveLayerPreset';
import { LabelColorChoice } from './LabelColorChoice';
import { PresetItemButtons } from './PresetItemButtons';

interface SaveLayerPresetProps {
  sn: string;
  /** The selected layers. A preset can only be made of a single one. */
  layers: readonly EditorLayer[];
  presets: readonly LayerPreset[];
  onSaved(): void;
}

/** The form that saves the selected layer's look as a preset. Without such a layer it shows what could be kept. */
export function SaveLayerPreset({ sn, layers, presets, onSaved }: SaveLayerPresetProps) {
  const formatMessage = useFormatMessage();
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const { option, color = LAYER_PRESET_DEFAULT_COLOR } = useLayerPresetStore((state) => state.layerPresetConfig);
  const pendingCount = useLayerPresetStore(({ nameList }) => nameList.filter((pending) => pending.sn === sn).length);
  const [typedName, setTypedName] = useState<string>();
  const [refusal, setRefusal] = useState<string>();
  const [isSaving, setSaving] = useState(false);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  const [layer, ...others] = layers;
  const busyId = useEditorStore(({ screenListModel }) =>
    findDeviceBar(findScreenByGuid(layer?.layerIdObj.screenGuid, screenListModel)),
  );
  const functions = layer && others.length === 0 ? readPresetFunctions(layer) : undefined;
  const options = (functions ?? readUsualFunctions(description)).map(({ name, isEditable }) => {
    const isDisabled = !functions || !isEditable;
    return { name, isDisabled, isOn: !isDisabled && (option[name] ?? true) };
  });
  const { colorOptions, maxCount } = readPresetLimits(description);

  const name = typedName ?? nextLayerPresetName(sn);
  const flawId = isSaving ? undefined : findPresetNameFlaw(sn, name);
  const flaw = refusal ?? (flawId && formatMessage({ id: flawId }));
  const obstacle = findObstacle();

  function findObstacle(): string | undefined {
    if (!layer) return formatMessage({ id: 'layer-tool-no-selection' });
    if (others.length > 0) return formatMessage({ id: 'layer-tool-one-layer' });
    if (!functions) return formatMessage({ id: 'layer-tool-fixed-kind' });
    if (presets.length + pendingCount >= maxCount) {
      return formatMessage({ id: 'layer-preset-full' }, { count: maxCount });
    }
    return busyId && formatMessage({ id: busyId });
  }

  const configure = (change: { option?: Partial<Record<LayerPresetItemName, boolean>>; color?: typeof color }) =>
    useLayerPresetStore.setState(({ layerPresetConfig }) => ({
      layerPresetConfig: { ...layerPresetConfig, ...change },
    }));

  async function save(): Promise<void> {
    if (isSaving || obstacle || flawId) return;
    setSaving(true);
    setRefusal(undefined);
    const chosen = Object.fromEntries(options.flatMap((each) => (each.isDisabled ? [] : [[each.name, each.isOn]])));
    const isOpen = lasting();
    const failure = await saveLayerPresetFromSelection({ name, color, options: chosen });
    // After the end of its project a failure concerns nobody any more.
    const told = isOpen() ? failure : undefined;
    const reason = typeof told === 'object' ? describeRefusal(told) : told;
    if (!isShown.current) {
      if (reason) toast.error(`${name}${colon()}${reason}`);
      return;
    }
    setSaving(false);
    setRefusal(reason);
    // A refused name stays in the field, and so does the next one, which the operator may be typing already.
    setTypedName((now = name) => (now.trim() === name.trim() ? (reason ? name : undefined) : now));
    if (!reason) onSaved();
  }

  return (
    <div className="save-layer-preset">
      <TextField
        id="layer-preset-name"
        label={formatMessage({ id: 'preset-name' })}
        maxBytes={NAME_MAX_BYTES}
        value={name}
        flaw={flaw}
        onChange={(text) => {
          setTypedName(text);
          setRefusal(undefined);
        }}
        onEnter={save}
      />
      <LabelColorChoice options={colorOptions} value={color} onChange={(chosen) => configure({ color: chosen })} />
      <PresetItemButtons
        options={options}
        onChange={(item, isOn) => configure({ option: { ...option, [item]: isOn } })}
      />
      <KitButton
        type="primary"
        loading={isSaving}
        disabled={Boolean(obstacle ?? flawId)}
        title={obstacle}
        onClick={save}
      >
        {formatMessage({ id: 'layer-preset-save' })}
      </KitButton>
      {obstacle && <p className="quiet">{obstacle}</p>}
    </div>
  );
}
