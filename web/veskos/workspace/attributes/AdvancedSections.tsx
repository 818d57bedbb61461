import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useSection } from '../../../kit/form/useSection';
import { toCropRatios } from '../../device/geometry/cropSize';
import { CROP_MIN_SIZE } from '../../foundation/tables/canvasLimits';
import { CropFrame } from '../../foundation/ui/cropFrame/CropFrame';
import { FeatureInstruction } from '../../foundation/ui/instructions/FeatureInstruction';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import { cropSection, getCropArea } from '../../layers/attributes/cropSection';
import {
  keyFrameSection,
  keyFrameSetting,
  orderKeyFrameLayers,
  previewKeyFrames,
  resetKeyFrame,
} from '../../layers/attributes/keyFrameSection';
import { threeDSection } from '../../layers/attributes/threeDSection';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findCroppableSize } from '../../layers/lookups/sourceSize';
import { CutFillSection } from './CutFillSection';
import type { LayerOffer } from './layerAttrTabs';
import { useSelectedLayers } from './useSelectedLayers';

/** The sections of the tab "Advanced". */
export function AdvancedSections({ offer }: { offer: LayerOffer }) {
  const layers = useSelectedLayers();
  return (
    <>
      {offer.isSupportCrop && <CropSection layers={layers} />}
      {offer.isSupportThreeD && (
        <div className="single-rows">
          <SectionRows section={threeDSection} things={layers} />
        </div>
      )}
      {offer.isSupportCutAndFill && <CutFillSection layers={layers} />}
      {offer.isSupportKeyFrame && offer.canKeyFrame && <KeyFrameSection layers={layers} isOnAir={offer.isPGM} />}
    </>
  );
}

interface SectionProps {
  layers: readonly EditorLayer[];
}

const CropSection = ({ layers }: SectionProps) => (
  <SettingSection section={cropSection} things={layers} above={<CropPicture layers={layers} />} />
);

/** The source of the first layer, with a frame around the part that the layers show. */
function CropPicture({ layers }: SectionProps) {
  const { hand } = useSection(cropSection, layers);
  const [first] = layers;
  const picture = first && findCroppableSize(first);
  if (!first || !picture) return null;
  const { sn, source, crop } = first;
  return (
    <CropFrame
      // A drag that goes on when a desk key selects another layer must not crop that.
      key={layers.map(cropSection.setting.nameOf).join()}
      picture={picture}
      frame={getCropArea(crop, picture)}
      least={CROP_MIN_SIZE}
      isDisabled={!crop.enable || cropSection.setting.findObstacle(first) !== undefined}
      onMove={(area) => hand.move((current) => ({ ...current, ...toCropRatios(area, picture) }))}
      onEnd={hand.release}
      onCancel={hand.cancel}
    >
      <SourcePicture sn={sn} {...source.general} />
    </CropFrame>
  );
}

/** Further clicks within this time are ignored. */
const PREVIEW_REST_MS = 300;

function KeyFrameSection({ layers, isOnAir }: SectionProps & { isOnAir: boolean }) {
  const formatMessage = useFormatMessage();
  const [isResting, setResting] = useState(false);
  // The times are stored as shares of the effect and shown in seconds, so they change with its length.
  useEditorStore(({ switchEffect }) => switchEffect.time);
  const ordered = orderKeyFrameLayers(layers);

  function preview(): void {
    setResting(true);
    setTimeout(() => setResting(false), PREVIEW_REST_MS);
    void previewKeyFrames(ordered);
  }

  return (
    <SettingSection
      section={keyFrameSection}
      things={ordered}
      help={<FeatureInstruction of="keyFrame" />}
      onReset={() => void keyFrameSetting.set(ordered, resetKeyFrame)}
    >
      {!isOnAir && (
        <KitButton
          size="small"
          disabled={isResting || !ordered.some(({ keyFrame }) => keyFrame.enable)}
          onClick={preview}
        >
          {formatMessage({ id: 'layer-keyframe-preview' })}
        </KitButton>
      )}
    </SettingSection>
  );
}
