import type { ReactNode } from 'react';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { joinClasses } from '../../../../kit/controls/joinClasses';
import { useFormatMessage } from '../../../messages/lookup';
import type { GroupTreeNode } from '../../model/groupTree';
import type { CardStyle, SourceDisplay } from '../../model/records';
import { TREE_ROW_ATTRIBUTE } from '../../rows/listViewport';
import { GROUP_BUTTONS_CLASS } from '../GroupButtons';
import { useSourceGroupController } from '../SourceGroupControllerContext';
import { ROW_KEY_ATTRIBUTE } from '../useScrollKeeper';
import { resolveLiveGroupName } from './liveSignals';
import { computeRowIndent, isExpandable, type LaidOutTreeRow, splitRowGap } from './rowPlacement';
import './singleTreeRow.css';

export interface SingleTreeRowProps {
  row: LaidOutTreeRow;
  isExpanded: boolean;
  sourceDisplay: SourceDisplay;
  cardStyle: CardStyle;
  onToggleExpand(key: string): void;
  renderTitle(node: GroupTreeNode): ReactNode;
}

/** A row of the tree, exactly as high as it was laid out. */
export function SingleTreeRow(props: SingleTreeRowProps) {
  const { row, isExpanded, sourceDisplay, cardStyle, onToggleExpand, renderTitle } = props;
  const { node, height, totalHeight } = row;
  const { above, below } = splitRowGap(row);
  const toggle = () => onToggleExpand(node.key);
  const title = renderTitle(node);
  return (
    <div
      style={{ height: totalHeight, paddingBlock: `${above}px ${below}px` }}
      {...{ [ROW_KEY_ATTRIBUTE]: row.treeKey }}
    >
      <div
        className="single-tree-row"
        data-kind={row.kind}
        data-look={`${cardStyle} ${sourceDisplay}`}
        data-open={isExpanded && isExpandable(node)}
        style={{ height, paddingInlineStart: computeRowIndent(row, { sourceDisplay, cardStyle }) }}
        {...{ [TREE_ROW_ATTRIBUTE]: '' }}
      >
        {isExpandable(node) ? (
          <Expander node={node} isExpanded={isExpanded} onToggle={toggle} />
        ) : (
          <span className="single-tree-row__placeholder" />
        )}
        {node.isGroup && isExpandable(node) ? (
          // biome-ignore lint/a11y/useSemanticElements: it holds the buttons of the group
          <div
            role="button"
            tabIndex={0}
            aria-expanded={isExpanded}
            className="single-tree-row__title"
            onClick={({ target }) => {
              if (!(target instanceof Element && target.closest(`.${GROUP_BUTTONS_CLASS}`))) toggle();
            }}
            onKeyDown={(event) => {
              if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
              event.preventDefault();
              toggle();
            }}
          >
            {title}
          </div>
        ) : (
          <div className="single-tree-row__title">{title}</div>
        )}
      </div>
    </div>
  );
}

function Expander({ node, isExpanded, onToggle }: { node: GroupTreeNode; isExpanded: boolean; onToggle(): void }) {
  const formatMessage = useFormatMessage();
  const controller = useSourceGroupController();
  return (
    <button
      type="button"
      // The Tab key passes the arrow of a group, because the name beside it does the same.
      tabIndex={node.isGroup ? -1 : 0}
      className={joinClasses('single-tree-row__expander', !isExpanded && 'single-tree-row__expander--collapsed')}
      aria-expanded={isExpanded}
      aria-label={
        node.isGroup
          ? resolveLiveGroupName(node, controller)
          : formatMessage({ id: isExpanded ? 'source-crops-collapse' : 'source-crops-expand' })
      }
      onClick={(event) => {
        event.stopPropagation();
        onToggle();
      }}
    >
      <KitIcon type="icon-arrow-down-s-line" />
    </button>
  );
}
