import type { ReactNode } from 'react';
import type { MessageId } from '../../messages/lookup';
import { useFormatMessage } from '../PageLanguage';
import { CutFillDiagram, LinkDiagram, MosaicDiagram } from './diagrams';
import { InstructionPopover } from './InstructionPopover';

type TextPair = readonly [title: MessageId, content: MessageId];

interface Instruction {
  tooltip: MessageId;
  /** The id of the icon. */
  id?: string;
  feature: TextPair;
  application: TextPair;
  resourceImpact?: TextPair;
  image?: ReactNode;
}

/** The explanations of features, which are shown where the features are set. */
const INSTRUCTIONS = {
  macMosaic: {
    tooltip: 'mac-mosaic-instruction-feature-title',
    id: 'edid-mac-mosaic-instruction',
    feature: ['mac-mosaic-instruction-feature-title', 'mac-mosaic-instruction-feature-content'],
    application: ['mac-mosaic-instruction-application-title', 'mac-mosaic-instruction-application-content'],
    image: <MosaicDiagram />,
  },
  link: {
    tooltip: 'link-setting-instruction-tooltip',
    id: 'link-source-instruction',
    feature: ['link-setting-instruction-feature-title', 'link-setting-instruction-feature-content'],
    application: ['link-setting-instruction-application-title', 'link-setting-instruction-application-content'],
    image: <LinkDiagram />,
  },
  cutFill: {
    tooltip: 'cut-fill-instruction-tooltip-title',
    feature: ['cut-fill-instruction-feature-title', 'cut-fill-instruction-feature-content'],
    application: ['cut-fill-instruction-application-title', 'cut-fill-instruction-application-content'],
    image: <CutFillDiagram />,
  },
  keyFrame: {
    tooltip: 'keyframe-instruction-tooltip-title',
    feature: ['keyframe-instruction-feature-title', 'keyframe-instruction-feature-content'],
    application: ['keyframe-instruction-application-title', 'keyframe-instruction-application-content'],
  },
  vpu: {
    tooltip: 'vpu-instruction-tooltip',
    feature: ['vpu-instruction-feature-title', 'vpu-instruction-feature-content'],
    application: ['vpu-instruction-application-title', 'vpu-instruction-application-content'],
    resourceImpact: ['vpu-instruction-resource-impact-title', 'vpu-instruction-resource-impact-content'],
  },
} satisfies Record<string, Instruction>;

export function FeatureInstruction({ of }: { of: keyof typeof INSTRUCTIONS }) {
  const formatMessage = useFormatMessage();
  const { tooltip, id, image, feature, application, resourceImpact }: Instruction = INSTRUCTIONS[of];
  const say = ([title, content]: TextPair) => ({
    title: formatMessage({ id: title }),
    content: formatMessage({ id: content }),
  });
  return (
    <InstructionPopover
      id={id}
      image={image}
      tooltipTitle={formatMessage({ id: tooltip })}
      feature={say(feature)}
      application={say(application)}
      resourceImpact={resourceImpact && say(resourceImpact)}
    />
  );
}
