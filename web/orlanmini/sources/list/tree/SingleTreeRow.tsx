/*
 * Draws one laid-out row of the tree: an arrow or an empty place for it, then the name of a group
 * or the card of a source or crop. The row keeps no state; arrow and group name both report the
 * row's key through `onToggle`, and the new `isOpen` arrives with the next `row`. Height, gap and
 * indent come from the layout and must be drawn as given.
 */
import { memo } from 'react';
import { isEqual } from '../../../../common/isEqual';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { joinClasses } from '../../../../kit/controls/joinClasses';
import { useFormatMessage } from '../../../messages/lookup';
import { SourceDisplay } from '../../model/records';
import { totalHeightOf } from '../../rows/listRow';
import type { TreeLook, TreeRow, TreeSourceRow } from '../../rows/treeRows';
import { GROUP_BUTTONS_CLASS, type GroupButtonsProps } from '../GroupButtons';
import { SourceCell, type SourceCellOptions } from '../SourceCell';
import { ROW_KEY_ATTRIBUTE } from '../useScrollKeeper';
import { TreeGroupTitle } from './TreeGroupTitle';
import './signalCell.css';
import './singleTreeRow.css';

interface SingleTreeRowProps extends SourceCellOptions, TreeLook, Omit<GroupButtonsProps, 'groupId'> {
  row: TreeRow;
  onToggle(key: string): void;
}

/** A row of the tree, exactly as high as it was laid out. */
export const SingleTreeRow = memo(function SingleTreeRow(props: SingleTreeRowProps) {
  // The two group callbacks are taken out so that they do not reach the source card.
  // `inputSourceListDisabled` stays in `cell`, as the card gets it too, and is therefore read from
  // `props` for the group title.
  const { row, sourceDisplay, cardStyle, onToggle, onGroupEdit, onGroupDelete, ...cell } = props;
  // `isOpen` has three states: undefined means that the row does not fold, and it then gets a
  // placeholder instead of an arrow. The padding above and below adds up to `gapBefore` in either
  // case: a gap of 12 becomes 6 and 6 around a group, but 12 and 0 around a source.
  const { rowKey, isOpen, height, gapBefore } = row;
  // A group stands in the middle of its gap, and all others at its end.
  const below = row.kind === 'group' ? gapBefore / 2 : 0;
  const toggle = () => onToggle(rowKey);
  const title =
    row.kind === 'group' ? (
      <TreeGroupTitle
        row={row}
        disabled={props.inputSourceListDisabled}
        onGroupEdit={onGroupEdit}
        onGroupDelete={onGroupDelete}
      />
    ) : (
      <SourceTitle {...cell} row={row} isListDisplay={sourceDisplay === SourceDisplay.list} />
    );
  // The key attribute is also how `readVisibleList` finds the rows in view and reads the group's
  // number, so it has to stay on the element that spans the row.
  return (
    <div
      style={{ height: totalHeightOf(row), paddingBlock: `${gapBefore - below}px ${below}px` }}
      {...{ [ROW_KEY_ATTRIBUTE]: rowKey }}
    >
      <div
        className="single-tree-row"
        data-kind={row.kind}
        data-look={`${cardStyle} ${sourceDisplay}`}
        data-open={isOpen === true}
        style={{ height, paddingInlineStart: row.indent }}
      >
        {isOpen === undefined ? (
          <span className="single-tree-row__placeholder" />
        ) : (
          <Expander row={row} isOpen={isOpen} onToggle={toggle} />
        )}
        {row.kind === 'group' && isOpen !== undefined ? (
          // biome-ignore lint/a11y/useSemanticElements: it holds the buttons of the group
          <div
            role="button"
            tabIndex={0}
            aria-expanded={isOpen}
            className="single-tree-row__title"
            onClick={({ target }) => {
              // Clicks on the group's buttons bubble up to here and must not fold the group as
              // well.
              if (!(target instanceof Element && target.closest(`.${GROUP_BUTTONS_CLASS}`))) toggle();
            }}
            onKeyDown={(event) => {
              // Keys pressed on a button inside the title bubble too, so only those on the title
              // itself count. Without `preventDefault`, Space would also scroll the page.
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
}, isEqual);

/**
 * Drawn only for rows that fold, so `isOpen` is a plain boolean here.
 */
function Expander({ row, isOpen, onToggle }: { row: TreeRow; isOpen: boolean; onToggle(): void }) {
  const formatMessage = useFormatMessage();
  const isGroup = row.kind === 'group';
  return (
    <button
      type="button"
      // The Tab key passes the arrow of a group, because the name beside it does the same.
      tabIndex={isGroup ? -1 : 0}
      className={joinClasses('single-tree-row__expander', !isOpen && 'single-tree-row__expander--collapsed')}
      aria-expanded={isOpen}
      aria-label={
        isGroup ? row.groupName : formatMessage({ id: isOpen ? 'source-crops-collapse' : 'source-crops-expand' })
      }
      onClick={(event) => {
        // The arrow toggles by itself; a handler further up should not see the same click.
        event.stopPropagation();
        onToggle();
      }}
    >
      <KitIcon type="icon-arrow-down-s-line" />
    </button>
  );
}

interface SourceTitleProps extends SourceCellOptions {
  row: TreeSourceRow;
  isListDisplay: boolean;
}

/** The card of a source or crop. A line leads down to a crop from its source. */
function SourceTitle({ row, ...cell }: SourceTitleProps) {
  // `dragForbidden` is set only when the list passes `onSignalPress` and this row may not be
  // dragged. Without that handler it is false for every row.
  const { groupId, signal, canDrag, cropIndex } = row;
  return (
    <>
      {cropIndex !== undefined && (
        <>
          <i className="crop-line-down" data-first={cropIndex === 0} aria-hidden="true" />
          <i className="crop-line-across" aria-hidden="true" />
        </>
      )}
      <SourceCell
        {...cell}
        signal={signal}
        groupId={groupId}
        className="signal-cell"
        dragForbidden={!canDrag && cell.onSignalPress !== undefined}
      />
    </>
  );
}
