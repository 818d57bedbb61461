import type { RefSelectProps } from 'antd';
import { Link2, Unlink2 } from 'lucide-react';
import { useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { readAspectRatioModes } from '../../device/capabilities/placementFeatures';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import type { LayerTypeBit } from '../../foundation/enums/deviceData';
import { AspectLock, LayerAspectRatio } from '../../foundation/enums/layer';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { IconButton } from '../../foundation/ui/IconButton';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { lockSelectedLayersAspect, setSelectedLayersAspectRatio } from '../../layers/attributes/layerAspect';
import { type LayerEditorState, useEditorStore } from '../../layers/layerEditorStore';

const RATIO_NAMES: Readonly<Partial<Record<LayerAspectRatio, string>>> = {
  [LayerAspectRatio.OneToOne]: '1:1',
  [LayerAspectRatio.FourToThree]: '4:3',
  [LayerAspectRatio.ThreeToTwo]: '3:2',
  [LayerAspectRatio.SixteenToTen]: '16:10',
  [LayerAspectRatio.SixteenToNine]: '16:9',
  [LayerAspectRatio.FiveToFour]: '5:4',
};

/** Gives what the selected layers have in common of ratio and lock. What they disagree on is absent. */
function pickAspect({ selectedLayerData: layers }: LayerEditorState) {
  const [first] = layers;
  const common = <Key extends 'aspectRatio' | 'locked'>(key: Key) =>
    layers.every(({ aspectRatio }) => aspectRatio[key] === first?.aspectRatio[key])
      ? first?.aspectRatio[key]
      : undefined;
  return { type: first?.layerIdObj.type, mode: common('aspectRatio'), locked: common('locked') };
}

/** Gives the ratios that all devices of the selected layers offer for this type of layer. */
function useOfferedModes(type: LayerTypeBit | undefined): LayerAspectRatio[] {
  const snList = useEditorStore(useShallow(({ selectedLayerData }) => uniqueLayerSns(selectedLayerData)));
  const [descriptions] = useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  if (type === undefined) return [];
  const [first = [], ...others] = descriptions.map(({ data }) => readAspectRatioModes(data, type));
  return first.filter((mode) => others.every((modes) => modes.includes(mode)));
}

export function AspectField({ obstacleId }: { obstacleId: MessageId | undefined }) {
  const formatMessage = useFormatMessage();
  const { type, mode, locked } = useEditorStore(useShallow(pickAspect));
  const select = useRef<RefSelectProps>(null);
  const modes = useOfferedModes(type);
  if (modes.length === 0) return null;

  const label = formatMessage({ id: 'edit-layer-attr-aspect-ratio' });
  const obstacle = obstacleId && formatMessage({ id: obstacleId });
  const isLocked = locked === AspectLock.lock;
  const nameOf = (value: LayerAspectRatio) =>
    RATIO_NAMES[value] ??
    formatMessage({ id: value === LayerAspectRatio.OriginalRatio ? 'original' : 'edit-layer-attr-custom' });
  return (
    <div className="aspect-field" title={obstacle}>
      <label htmlFor="layer-aspect" className="quiet ellipsis">
        {label}
      </label>
      <IconButton
        icon={isLocked ? Link2 : Unlink2}
        label={formatMessage({ id: 'common-aspect-ratio-lock' })}
        title={obstacle}
        aria-pressed={locked === undefined ? 'mixed' : isLocked}
        disabled={Boolean(obstacle)}
        onMouseDown={keepOnCanvas}
        onClick={() => lockSelectedLayersAspect(isLocked ? AspectLock.unlock : AspectLock.lock)}
      />
      <SelectWithSuffix<LayerAspectRatio | null>
        ref={select}
        id="layer-aspect"
        aria-label={label}
        value={mode ?? null}
        placeholder={formatMessage({ id: 'multiple-values' })}
        options={modes.map((value) => ({ value, label: nameOf(value) }))}
        disabled={Boolean(obstacle)}
        // A choice of the same mode counts too: it brings the layers back into that shape.
        onSelect={(value) => value && setSelectedLayersAspectRatio(value)}
        // After a choice with the pointer the keys belong to the page again, so that it can be undone at once.
        popupRender={(list) => <div onClickCapture={() => setTimeout(() => select.current?.blur())}>{list}</div>}
      />
    </div>
  );
}
