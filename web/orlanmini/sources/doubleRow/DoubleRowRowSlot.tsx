import { memo, type RefObject } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import type { SignalDragHandlers } from '../drag/SignalDragBridge';
import { GroupButtons, type GroupButtonsProps } from '../list/GroupButtons';
import { GroupTitleText } from '../list/GroupTitleText';
import type { SourceCellOptions } from '../list/SourceCell';
import { useSourceGroupController } from '../list/SourceGroupControllerContext';
import { SourceUnitBlock } from '../list/SourceUnitBlock';
import { ROW_KEY_ATTRIBUTE } from '../list/useScrollKeeper';
import { type SignalRecord, SourceDisplay } from '../model/records';
import { type DoubleRowListRow, type GridRow, type HeaderRow, type SourceUnit, unitKeyOf } from '../rows/doubleRowRows';
import { DOUBLE_ROW_GROUP_CLASS, GROUP_ID_ATTRIBUTE } from '../rows/listViewport';
import { resolveLiveUnit } from './resolveLiveUnit';

/** What the rows ask of their list. The object is the same for the life of the list, so no row is drawn anew for it. */
export interface DoubleRowActions {
  toggleExpand(groupId: number): void;
  toggleCrops(unitKey: string, groupId: number, isExpanded: boolean): void;
  onSignalSelect(signal: SignalRecord): void;
  onGroupEdit(groupId: number): void;
  onGroupDelete(groupId: number): void;
}

export interface DoubleRowRowSlotProps extends SourceCellOptions, Omit<GroupButtonsProps, 'groupId'> {
  row: DoubleRowListRow;
  /** When this changes, the row reads its sources again. Without it the row shows them as they were laid out. */
  uiRevision?: number;
  actions: DoubleRowActions;
  sourceDisplay: SourceDisplay;
  isSingleColumn: boolean;
  /** Whether the operator has made the group, which can then be changed. */
  isCustom: boolean;
  /** Gives the handlers for dragging a source. Only groups whose sources can be dragged have them. */
  getSignalDragHandlers?(signal: SignalRecord): SignalDragHandlers;
  /** Whether a finger is pulling a source out of the list. */
  touchDraggingRef: RefObject<boolean>;
}

/** A row of the list with two columns, exactly as high as it was laid out. */
export const DoubleRowRowSlot = memo(function DoubleRowRowSlot(props: DoubleRowRowSlotProps) {
  const { row, isSingleColumn, isCustom, onGroupEdit, onGroupDelete, ...grid } = props;
  const { rowKey, gapBefore, totalHeight } = row;
  return (
    <div
      className="source-group-double-row-virtuoso-row-slot"
      style={{ height: totalHeight, paddingTop: gapBefore }}
      {...{ [ROW_KEY_ATTRIBUTE]: rowKey }}
    >
      {row.kind === 'group-header' ? (
        <DoubleRowHeaderRow
          row={row}
          {...{ isSingleColumn, isCustom, onGroupEdit, onGroupDelete }}
          onToggleExpand={props.actions.toggleExpand}
          disabled={props.inputSourceListDisabled}
        />
      ) : (
        <DoubleRowGridRow {...grid} row={row} />
      )}
    </div>
  );
});

interface DoubleRowHeaderRowProps
  extends Pick<DoubleRowRowSlotProps, 'isSingleColumn' | 'isCustom' | 'onGroupEdit' | 'onGroupDelete'> {
  row: HeaderRow;
  onToggleExpand(groupId: number): void;
  disabled?: boolean;
}

function DoubleRowHeaderRow(props: DoubleRowHeaderRowProps) {
  const { row, isSingleColumn, isCustom, onToggleExpand, onGroupEdit, onGroupDelete, disabled } = props;
  const { groupId, expanded, empty, leaf } = row;
  return (
    <div
      className={joinClasses(
        DOUBLE_ROW_GROUP_CLASS,
        `${DOUBLE_ROW_GROUP_CLASS}--header-only`,
        !expanded && `${DOUBLE_ROW_GROUP_CLASS}--collapsed`,
        isCustom && `${DOUBLE_ROW_GROUP_CLASS}--custom`,
        empty && `${DOUBLE_ROW_GROUP_CLASS}--empty`,
        disabled && `${DOUBLE_ROW_GROUP_CLASS}--disabled`,
      )}
      {...{ [GROUP_ID_ATTRIBUTE]: groupId }}
    >
      <button
        type="button"
        className="source-group-double-row__header"
        aria-expanded={expanded}
        title={leaf.pathTitles.join(' > ')}
        onClick={() => onToggleExpand(groupId)}
      >
        <span
          className={joinClasses(
            'source-group-double-row__chevron',
            !expanded && 'source-group-double-row__chevron--collapsed',
          )}
        >
          <KitIcon type="icon-arrow-down-s-line" />
        </span>
        <KitIcon type="icon-wenjianjia" data-tester-id="4RGx5RB" />
        <GroupTitleText
          titles={leaf.pathTitles}
          className="source-group-double-row__title-text"
          crumbClassName="source-group-double-row__crumb-text"
          mutedCrumbClassName="source-group-double-row__crumb-text--muted"
          sepClassName="source-group-double-row__crumb-sep"
          middleEllipsis={!isSingleColumn}
        />
      </button>
      {isCustom && !disabled && <GroupButtons {...{ groupId, onGroupEdit, onGroupDelete }} />}
    </div>
  );
}

interface DoubleRowGridRowProps
  extends Omit<DoubleRowRowSlotProps, 'isSingleColumn' | 'isCustom' | 'onGroupEdit' | 'onGroupDelete'> {
  row: GridRow;
}

function DoubleRowGridRow({ row, uiRevision, actions, ...block }: DoubleRowGridRowProps) {
  const { groupId, slots, cropLayoutSig } = row;
  const controller = useSourceGroupController();
  const toBlock = (unit: SourceUnit, at: number) => {
    const unitKey = unitKeyOf(groupId, unit);
    return (
      <SourceUnitBlock
        key={unitKey}
        {...block}
        groupId={groupId}
        unit={uiRevision === undefined ? unit : resolveLiveUnit(unit, controller)}
        cropsExpanded={cropLayoutSig[at] === '1'}
        onCropsExpandedChange={(isExpanded) => actions.toggleCrops(unitKey, groupId, isExpanded)}
        onSignalSelect={actions.onSignalSelect}
      />
    );
  };
  return (
    <div {...{ [GROUP_ID_ATTRIBUTE]: groupId }}>
      <div
        className={joinClasses(
          'source-group-double-row__grid',
          block.sourceDisplay === SourceDisplay.list && 'source-group-double-row__grid--list',
        )}
        style={{ gridTemplateColumns: `repeat(${slots.length}, minmax(0, 1fr))`, minHeight: row.height }}
      >
        {slots.map((unit, column) => (
          <div key={column} className="source-group-double-row__col">
            {unit && toBlock(unit, column)}
          </div>
        ))}
      </div>
    </div>
  );
}
