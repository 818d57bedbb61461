import { useEffect, useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import { keyingSection } from '../../layers/attributes/keyingSection';
import {
  disableCutoutPickCursor,
  findPickPicture,
  type PickPicture,
  pickCutoutKeyColor,
  pickKeyColour,
  readCursor,
  resetMattingStrength,
} from '../../layers/attributes/pickKeyColour';
import type { EditorLayer } from '../../layers/editorTypes';
import { useSelectedLayers } from './useSelectedLayers';

/** The tab "DSK". */
export function KeyingSection() {
  const layers = useSelectedLayers();
  const [first] = layers;
  if (!first) return null;
  return (
    <SettingSection
      section={keyingSection}
      things={layers}
      // A pick belongs to its layer, and ends with it.
      above={<KeyColourPicker key={`${first.sn} ${first.layerId}`} layers={layers} first={first} />}
    />
  );
}

function KeyColourPicker({ layers, first }: { layers: readonly EditorLayer[]; first: EditorLayer }) {
  const formatMessage = useFormatMessage();
  useDeviceSection(first.sn, DeviceStoreKey.interfaceList);
  const [isPicking, setPicking] = useState(false);
  const picture = findPickPicture(first);
  const obstacle: MessageId | undefined =
    (keyingSection.setting.findObstacle(first) as MessageId | undefined) ??
    (picture ? undefined : 'layer-keying-no-picture');
  const isDisabled = obstacle !== undefined || !first.cutout.enable;
  const latest = useRef(first);
  latest.current = first;

  useEffect(() => {
    if (!isPicking) return undefined;
    const end = () => void disableCutoutPickCursor(latest.current);
    window.addEventListener('pagehide', end);
    return () => {
      window.removeEventListener('pagehide', end);
      end();
    };
  }, [isPicking]);

  // Without a key there is no colour to pick.
  if (isPicking && isDisabled) setPicking(false);

  function begin(): void {
    setPicking(true);
    void pickCutoutKeyColor(first, readCursor(first).pos);
  }

  function cancel(): void {
    setPicking(false);
    void resetMattingStrength(layers);
  }

  return (
    <div className="key-picker" title={obstacle && formatMessage({ id: obstacle })}>
      {picture && (
        <SourceView
          picture={picture}
          onPick={
            isPicking
              ? async (point) => {
                  await pickKeyColour(layers, point);
                  setPicking(false);
                }
              : undefined
          }
        />
      )}
      <KitButton
        size="small"
        shape="round"
        type={isPicking ? 'primary' : 'default'}
        disabled={isDisabled}
        onClick={isPicking ? cancel : begin}
      >
        {formatMessage({ id: isPicking ? 'device-attribute-cancelPickup' : 'device-attribute-pickup' })}
      </KitButton>
    </div>
  );
}

interface SourceViewProps {
  picture: PickPicture;
  /** Set while the operator picks. The point is in pixels of the whole input. */
  onPick?(point: { x: number; y: number }): void;
}

/** The live picture of a source. A crop is a part of its input's picture, which is drawn larger than the view. */
function SourceView({ picture: { sn, source, whole, area }, onPick }: SourceViewProps) {
  const formatMessage = useFormatMessage();
  const share = (part: number, of: number) => `${(100 * part) / of}%`;
  return (
    <button
      type="button"
      className="source-view"
      data-picking={Boolean(onPick)}
      aria-label={formatMessage({ id: 'layer-keying-picture' })}
      disabled={!onPick}
      style={{ aspectRatio: area.width / area.height }}
      onClick={({ clientX, clientY, currentTarget }) => {
        const box = currentTarget.getBoundingClientRect();
        onPick?.({
          x: Math.round(area.x + ((clientX - box.left) / box.width) * area.width),
          y: Math.round(area.y + ((clientY - box.top) / box.height) * area.height),
        });
      }}
    >
      <span
        style={{
          left: share(-area.x, area.width),
          top: share(-area.y, area.height),
          width: share(whole.width, area.width),
          height: share(whole.height, area.height),
        }}
      >
        <SourcePicture sn={sn} {...source} />
      </span>
    </button>
  );
}
