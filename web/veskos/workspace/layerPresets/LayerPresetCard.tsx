import { KitIcon } from '../../../kit/controls/iconFont';
import { leaveFocus } from '../../../kit/controls/leaveFocus';
import { useLiveState } from '../../../kit/controls/useLiveState';
import { pressTile } from '../../../kit/gestures/pressTile';
import { colon } from '../../foundation/messages/colon';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { nameLayer } from '../../layers/actions/layerRefs';
import { useEditorStore } from '../../layers/layerEditorStore';
import { applyLayerPresetToLayers } from '../../layers/presets/applyLayerPreset';
import type { LayerPreset } from '../../layers/presets/layerPresetStore';
import { toCssColor } from './LabelColorChoice';
import { LayerPresetDrag } from './LayerPresetDrag';

interface LayerPresetCardProps {
  preset: LayerPreset;
  onEdit(): void;
  onDelete(): void;
}

/**
 * The card of a layer preset. A press applies the preset to the selected layers. A drag applies it to the layer where
 * it ends.
 */
export function LayerPresetCard({ preset, onEdit, onDelete }: LayerPresetCardProps) {
  const formatMessage = useFormatMessage();
  /** The layers to which the preset is being applied, by their names. */
  const [applying, live] = useLiveState<readonly string[]>([]);
  const { name, labelColor } = preset.general;

  async function apply(): Promise<void> {
    // A second press for the same layers is the same press, but others may be selected by now.
    const selection = useEditorStore.getState().selectedLayerData.map(nameLayer).join();
    if (live.get().includes(selection)) return;
    live.set([...live.get(), selection]);
    await applyLayerPresetToLayers({ layerPresetId: preset.layerPresetId, sn: preset.sn });
    live.set(live.get().filter((one) => one !== selection));
  }

  const commands = [
    {
      key: 'edit',
      icon: <KitIcon type="icon-bianji" />,
      label: formatMessage({ id: 'common-action-edit' }),
      onClick: onEdit,
    },
    {
      key: 'delete',
      icon: <KitIcon type="icon-shanchu" />,
      label: formatMessage({ id: 'delete' }),
      danger: true,
      onClick: onDelete,
    },
  ];
  return (
    <li className="layer-preset-card" data-name={name}>
      <button
        type="button"
        className="grip"
        aria-busy={applying.length > 0}
        title={[name, formatMessage({ id: 'layer-preset-how' })].join('\n')}
        onPointerDown={({ nativeEvent }) => pressTile(nativeEvent, new LayerPresetDrag(preset), apply)}
        onMouseDown={leaveFocus}
        onContextMenu={(event) => event.preventDefault()}
        // Only a click by the keyboard, which has a count of 0, is handled here. That of a pointer may end a drag.
        onClick={({ detail }) => detail === 0 && apply()}
      >
        <span className="label-color" style={{ background: toCssColor(labelColor) }} />
        <span className="ellipsis">{name}</span>
        {applying.length > 0 && <KitIcon type="icon-loader-4-line" />}
      </button>
      <PopupMenu items={commands} placement="bottomRight">
        <IconButton
          className="more"
          size="small"
          icon="icon-more"
          label={`${name}${colon()}${formatMessage({ id: 'common.more' })}`}
        />
      </PopupMenu>
    </li>
  );
}
