import { type RefObject, useEffect, useRef, useState } from 'react';
import { hostListDrags } from '../../../kit/gestures/trackListDrag';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { FoldButton } from '../../foundation/ui/SidePanel';
import { useEditorStore } from '../../layers/layerEditorStore';
import { reloadLayerPresets } from '../../layers/presets/layerPresetList';
import { type LayerPreset, useLayerPresetStore } from '../../layers/presets/layerPresetStore';
import { useFocusedDeviceBaseInfo } from '../attributes/useFocusedDeviceBaseInfo';
import { useSelectedLayers } from '../attributes/useSelectedLayers';
import { LayerPresetCard } from './LayerPresetCard';
import { DeleteLayerPresetDialog, EditLayerPresetDialog } from './LayerPresetDialogs';
import { SaveLayerPreset } from './SaveLayerPreset';
import './layerPresets.css';

interface OpenDialog {
  Dialog: typeof EditLayerPresetDialog;
  preset: LayerPreset;
}

/** The layer presets of the selected layer's device, else of the activated screen's main device or of that in focus. */
export function LayerPresetPanel() {
  const formatMessage = useFormatMessage();
  const layers = useSelectedLayers(['sn', 'layerId', 'layerIdObj', 'source']);
  const screenSn = useEditorStore(({ activatedScreenData }) => activatedScreenData?.sn);
  const focused = useFocusedDeviceBaseInfo();
  const sn = layers[0]?.sn ?? screenSn ?? focused?.sn;
  const all = useLayerPresetStore(({ layerPresetListModel }) => layerPresetListModel);
  const presets = all.filter((preset) => preset.sn === sn);
  const [dialog, setDialog] = useState<OpenDialog>();
  const list = useRef<HTMLUListElement>(null);
  const deviceName = useEditorStore(
    ({ activeScreenDeviceInfo }) => activeScreenDeviceInfo.find((device) => device.sn === sn)?.deviceName,
  );
  // The presets are read when the panel opens. Another console may have changed them, and no report tells of that.
  useEffect(() => void reloadLayerPresets(), []);

  const showLast = () =>
    requestAnimationFrame(() => list.current?.lastElementChild?.scrollIntoView({ block: 'nearest' }));

  return (
    <PanelSection
      className="layer-presets"
      title={formatMessage({ id: 'layer-presets' })}
      note={<span title={deviceName}>{deviceName}</span>}
      tools={<FoldButton />}
    >
      {sn ? (
        <>
          {presets.length === 0 && <EmptyListNote />}
          <PresetCards ref={list} presets={presets} onOpen={setDialog} />
          <SaveLayerPreset sn={sn} layers={layers} presets={presets} onSaved={showLast} />
        </>
      ) : (
        <p className="nothing quiet">{formatMessage({ id: 'editor-please-select-the-screen-first' })}</p>
      )}
      {dialog && <dialog.Dialog preset={dialog.preset} onClose={() => setDialog(undefined)} />}
    </PanelSection>
  );
}

/** Says that there are no presets, or that they could not be read. */
function EmptyListNote() {
  const formatMessage = useFormatMessage();
  const isKnown = useLayerPresetStore(({ projectId }) => projectId !== undefined);
  const failure = useLayerPresetStore(({ listFailure }) => listFailure);
  if (!failure) {
    return <p className="nothing quiet">{formatMessage({ id: isKnown ? 'layer-preset-list-empty' : 'loading' })}</p>;
  }
  return (
    <RetryAlert
      title={formatMessage({ id: 'layer-preset-list-failed' })}
      description={describeRefusal(failure)}
      onRetry={reloadLayerPresets}
    />
  );
}

interface PresetCardsProps {
  ref: RefObject<HTMLUListElement | null>;
  presets: readonly LayerPreset[];
  onOpen(dialog: OpenDialog): void;
}

function PresetCards({ ref, presets, onOpen }: PresetCardsProps) {
  useEffect(() => (ref.current ? hostListDrags(ref.current) : undefined), [ref]);
  return (
    <ul ref={ref} className="base-preset-list-all">
      {presets.map((preset) => (
        <LayerPresetCard
          key={`${preset.sn} ${preset.layerPresetId}`}
          preset={preset}
          onEdit={() => onOpen({ Dialog: EditLayerPresetDialog, preset })}
          onDelete={() => onOpen({ Dialog: DeleteLayerPresetDialog, preset })}
        />
      ))}
    </ul>
  );
}
