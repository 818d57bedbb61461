/*
 * Draws one row of a list that has two kinds of row: a header that opens and closes its group, and
 * a grid that sets source blocks side by side. The slot fixes the outer height and gap, then hands
 * the remaining props to the part that fits the kind of row. Neither part keeps state of its own:
 * what is open arrives inside the row, so a press only calls back with a key or an id, and the
 * change shows once the caller passes a new row.
 */
import { memo } from 'react';
import { isEqual } from '../../../common/isEqual';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { GroupButtons, type GroupButtonsProps } from '../list/GroupButtons';
import { GroupTitleText } from '../list/GroupTitleText';
import type { SourceCellOptions } from '../list/SourceCell';
import { SourceUnitBlock } from '../list/SourceUnitBlock';
import { ROW_KEY_ATTRIBUTE } from '../list/useScrollKeeper';
import type { SourceDisplay } from '../model/records';
import { type DoubleRow, type GridRow, type HeaderRow, unitKeyOf } from '../rows/doubleRowRows';
import { totalHeightOf } from '../rows/listRow';

interface DoubleRowRowSlotProps extends SourceCellOptions, Omit<GroupButtonsProps, 'groupId'> {
  row: DoubleRow;
  sourceDisplay: SourceDisplay;
  onToggle(key: string): void;
  onToggleCrops(unitKey: string): void;
}

/** A row of the list with two columns, exactly as high as it was laid out. */
export const DoubleRowRowSlot = memo(function DoubleRowRowSlot(props: DoubleRowRowSlotProps) {
  // The header's callbacks are taken out here so that the rest can be spread onto the grid. The
  // disabled flag stays in that rest because the blocks receive it too, which is why the header
  // reads it from props.
  const { row, onToggle, onGroupEdit, onGroupDelete, ...grid } = props;
  return (
    <div
      className="source-group-double-row-virtuoso-row-slot"
      style={{ height: totalHeightOf(row), paddingTop: row.gapBefore }}
      {...{ [ROW_KEY_ATTRIBUTE]: row.rowKey }}
    >
      {row.kind === 'header' ? (
        <Header
          row={row}
          onToggle={onToggle}
          onGroupEdit={onGroupEdit}
          onGroupDelete={onGroupDelete}
          disabled={props.inputSourceListDisabled}
        />
      ) : (
        <Grid {...grid} row={row} />
      )}
    </div>
  );
}, isEqual);

interface HeaderProps extends Pick<DoubleRowRowSlotProps, 'onToggle' | 'onGroupEdit' | 'onGroupDelete'> {
  row: HeaderRow;
  disabled?: boolean;
}

function Header({ row, onToggle, disabled, ...buttons }: HeaderProps) {
  // Two identities are in use: rowKey goes to onToggle, while groupId goes to the edit and delete
  // buttons.
  const { rowKey, groupId, isOpen, isCustom, titles } = row;
  // Disabling hides those buttons and adds a class, but the header still opens and closes its
  // group.
  return (
    <div
      className={joinClasses('source-group-double-row__group', disabled && 'source-group-double-row__group--disabled')}
    >
      <button
        type="button"
        className="source-group-double-row__header fenn-touch-area"
        aria-expanded={isOpen}
        title={titles.join(' > ')}
        onClick={() => onToggle(rowKey)}
      >
        <span
          className={joinClasses(
            'source-group-double-row__chevron',
            !isOpen && 'source-group-double-row__chevron--collapsed',
          )}
        >
          <KitIcon type="icon-arrow-down-s-line" />
        </span>
        <KitIcon type="icon-wenjianjia" data-tester-id="4RGx5RB" />
        <GroupTitleText
          titles={titles}
          className="source-group-double-row__title-text"
          crumbClassName="source-group-double-row__crumb-text"
          mutedCrumbClassName="source-group-double-row__crumb-text--muted"
          sepClassName="source-group-double-row__crumb-sep"
          middleEllipsis
        />
      </button>
      {isCustom && !disabled && <GroupButtons {...buttons} groupId={groupId} />}
    </div>
  );
}

interface GridProps extends Omit<DoubleRowRowSlotProps, 'onToggle' | 'onGroupEdit' | 'onGroupDelete'> {
  row: GridRow;
}

/**
 * onSignalPress is kept out of the spread so that a row which cannot be dragged passes undefined
 * instead.
 */
function Grid({ row, onSignalPress, ...block }: GridProps) {
  // openSlots runs parallel to slots, and a missing entry counts as closed. An empty slot still
  // gets its column: with one source and one empty slot the template is repeat(2, ...), so the
  // source fills only the left half.
  const { groupId, slots, openSlots, canDrag } = row;
  return (
    <div
      className="source-group-double-row__grid"
      style={{ gridTemplateColumns: `repeat(${slots.length}, minmax(0, 1fr))`, minHeight: row.height }}
    >
      {slots.map((unit, column) => (
        <div key={column} className="source-group-double-row__col">
          {unit && (
            <SourceUnitBlock
              {...block}
              groupId={groupId}
              unit={unit}
              key={unitKeyOf(groupId, unit)}
              isExpanded={openSlots[column] === true}
              onSignalPress={canDrag ? onSignalPress : undefined}
            />
          )}
        </div>
      ))}
    </div>
  );
}
