import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { LAYER_PRESET_ITEMS, type LayerPresetItemName } from '../../layers/presets/layerPresetItems';

export interface PresetItemOption {
  name: LayerPresetItemName;
  isOn: boolean;
  isDisabled?: boolean;
}

interface PresetItemButtonsProps {
  options: readonly PresetItemOption[];
  onChange?(name: LayerPresetItemName, isOn: boolean): void;
}

/** One button for each item that a preset can keep of a layer. */
export function PresetItemButtons({ options, onChange }: PresetItemButtonsProps) {
  const formatMessage = useFormatMessage();
  return (
    <fieldset className="preset-items">
      <legend>{formatMessage({ id: 'layer-preset-items' })}</legend>
      {options.map(({ name, isOn, isDisabled }) => {
        const title = formatMessage({ id: LAYER_PRESET_ITEMS[name].titleId });
        return (
          <KitButton
            key={name}
            size="small"
            className={`button-status ${isOn ? 'button-have-status' : 'button-no-status'}`}
            title={title}
            aria-pressed={isOn}
            disabled={isDisabled}
            onClick={() => onChange?.(name, !isOn)}
          >
            {title}
          </KitButton>
        );
      })}
    </fieldset>
  );
}
