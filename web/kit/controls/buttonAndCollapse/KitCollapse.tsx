/*
 * Wraps antd's `Collapse` so that panels can be written as `KitCollapse.Panel` children. These
 * elements render nothing themselves: `describePanels` reads their props and turns them into the
 * `items` that antd expects. Size and icon side are translated into antd's placement and into
 * classes on the collapse.
 */
import { Collapse, type CollapsePanelProps, type CollapseProps, ConfigProvider } from 'antd';
import { Children, isValidElement, type ReactNode, useContext } from 'react';
import type { KitSize } from '../../theme/sizes';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import './collapse.css';

export interface KitCollapseProps extends Omit<CollapseProps, 'size' | 'expandIconPosition'>, TesterIdProps {
  /** The size. That of the region does not apply, since a collapse frames other controls. */
  size?: KitSize;
  expandIconPosition?: keyof typeof ICON_PLACEMENT;
}

export type KitCollapsePanelProps = Omit<CollapsePanelProps, 'key' | 'disabled'> & { disabled?: boolean };

const ICON_PLACEMENT = { start: 'start', left: 'start', end: 'end', right: 'end' } as const;
/**
 * Antd itself is given `middle` whatever the size, so these class endings alone carry the
 * difference. `middle` needs none.
 */
const SIZE_SUFFIX = { large: '-size-lg', middle: undefined, small: '-size-sm' };

export function KitCollapse(props: KitCollapseProps) {
  const {
    size = 'middle',
    expandIconPosition = 'start',
    className,
    children,
    'data-tester-id': testerId,
    ...rest
  } = props;
  // Takes the caller's `prefixCls` into account, since the classes built below must begin with the
  // prefix that antd uses for this collapse.
  const prefix = useContext(ConfigProvider.ConfigContext).getPrefixCls('collapse', props.prefixCls);
  const placement = ICON_PLACEMENT[expandIconPosition];
  // `items` stands before `rest`, so a caller's own `items` replace the children. `size` and the
  // icon props stand after it and can't be overridden that way.
  return (
    <div className="custom-collapse" data-tester-id={testerId}>
      <Collapse
        items={describePanels(children)}
        {...rest}
        size="middle"
        expandIcon={props.expandIcon ?? drawArrow}
        expandIconPlacement={placement}
        className={joinClasses(
          `${prefix}-icon-position-${placement}`,
          className,
          SIZE_SUFFIX[size] && prefix + SIZE_SUFFIX[size],
        )}
      />
    </div>
  );
}

/** Describes one panel to the `KitCollapse` whose direct child it is. */
KitCollapse.Panel = (_props: KitCollapsePanelProps): ReactNode => null;

const drawArrow = ({ isActive }: { isActive?: boolean }) => (
  <KitIcon type={isActive ? 'icon-arrow-down-s-fill' : 'icon-arrow-right-s-fill'} />
);

function describePanels(children: ReactNode): CollapseProps['items'] {
  const panels: NonNullable<CollapseProps['items']> = [];
  Children.forEach(children, (child, position) => {
    if (!isValidElement<KitCollapsePanelProps>(child)) return;
    // `disabled` only supplies the default. A panel with `disabled` and `collapsible="header"`
    // still opens by its header.
    const { header, disabled, collapsible = disabled ? 'disabled' : undefined, ...rest } = child.props;
    // An empty child, such as a false condition, still counts in `position`, so the panels after
    // it keep their keys and stay open when it appears.
    panels.push({ ...rest, key: child.key ?? String(position), label: header, collapsible });
  });
  return panels;
}
