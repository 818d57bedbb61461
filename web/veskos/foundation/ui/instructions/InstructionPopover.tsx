import { Popover, type PopoverProps, Tooltip, type TooltipProps } from 'antd';
import { type CSSProperties, isValidElement, type ReactNode, useState } from 'react';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { joinClasses } from '../../../../kit/controls/joinClasses';
import './instructions.css';

interface InstructionSection {
  title: ReactNode;
  content: ReactNode;
}

interface InstructionPicture {
  src: string;
  alt?: string;
  className?: string;
  style?: CSSProperties;
}

export interface InstructionDescription {
  className?: string;
  style?: CSSProperties;
  /** The section about the function of the feature. */
  feature?: InstructionSection;
  /** The section about the uses of the feature. */
  application?: InstructionSection;
  /** The section about the device resources that the feature takes. */
  resourceImpact?: InstructionSection;
  image?: InstructionPicture | ReactNode;
}

const isPicture = (image: InstructionDescription['image']): image is InstructionPicture =>
  typeof image === 'object' && image !== null && !isValidElement(image) && 'src' in image;

/** The description of a feature: its function, its uses and the resources that it takes, with a picture. */
export function InstructionDescriptionPanel(props: InstructionDescription) {
  const { className, style, feature, application, resourceImpact, image } = props;
  return (
    <div className={joinClasses('instruction-panel', className)} style={style}>
      <Section section={feature} />
      <Section section={application} />
      <Section section={resourceImpact} />
      {isPicture(image) ? <img alt="" {...image} /> : image}
    </div>
  );
}

const Section = ({ section }: { section?: InstructionSection }) =>
  section && (
    <section>
      <h3>{section.title}</h3>
      <div>{section.content}</div>
    </section>
  );

export interface InstructionPopoverProps extends InstructionDescription {
  tooltipTitle?: ReactNode;
  overlayClassName?: string;
  popoverPlacement?: PopoverProps['placement'];
  tooltipPlacement?: TooltipProps['placement'];
  popoverTrigger?: PopoverProps['trigger'];
  /** The id of the icon. */
  id?: string;
}

/** The help icon beside the title of a feature. A click on it does not fold the section around it. */
export function InstructionPopover({
  tooltipTitle,
  overlayClassName = 'instruction-popover',
  popoverPlacement = 'bottomLeft',
  tooltipPlacement = 'bottom',
  popoverTrigger = 'click',
  id,
  ...description
}: InstructionPopoverProps) {
  const [isPointedAt, setPointedAt] = useState(false);
  return (
    <Popover
      content={<InstructionDescriptionPanel {...description} />}
      classNames={{ root: overlayClassName }}
      placement={popoverPlacement}
      trigger={popoverTrigger}
      destroyOnHidden
    >
      <Tooltip title={tooltipTitle} placement={tooltipPlacement} open={isPointedAt}>
        <button
          type="button"
          id={id}
          className="instruction-icon"
          aria-label={typeof tooltipTitle === 'string' ? tooltipTitle : undefined}
          onMouseEnter={(event) => {
            event.stopPropagation();
            setPointedAt(true);
          }}
          onMouseLeave={() => setPointedAt(false)}
          onClick={(event) => {
            event.stopPropagation();
            setPointedAt(false);
          }}
        >
          <KitIcon type="icon-a-Vectorweihu" />
        </button>
      </Tooltip>
    </Popover>
  );
}
