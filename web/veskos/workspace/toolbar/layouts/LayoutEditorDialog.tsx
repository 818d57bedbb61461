/*
 * Lets the user divide a screen into a grid of cells, join and split them, and save the result.
 * The draft is the only source of the grid and the cells, and each step replaces it with a new
 * draft from the layout functions. The component works in two ways: with types, cells are selected
 * first and buttons then act on them, while without types the presses themselves join and split.
 * The caller supplies the saving and any further fields, which work on the same draft.
 */
import { type ReactNode, useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { ActionDialog, type ActionDialogProps } from '../../../api/changes/ActionDialog';
import { getTemplateGrid } from '../../../device/placement/templateCells';
import type { LayerSourceType } from '../../../foundation/enums/source';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { GridCell } from '../../../foundation/types/layerTemplate';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import {
  type DraftCell,
  isJoined,
  joinCells,
  listDraftCells,
  setCellsType,
  splitCell,
  withGrid,
} from '../../../layers/layouts/layoutDraft';
import type { LayoutDraft } from '../../../layers/layouts/layoutLibrary';
import './layouts.css';

/**
 * Used twice: as the text on a cell that has this source type, and as a button that gives the type
 * to the selected cells.
 */
export interface CellType {
  sourceType: LayerSourceType;
  labelId: MessageId;
}

interface LayoutEditorDialogProps extends Pick<ActionDialogProps, 'titleId' | 'onClose'> {
  /**
   * Read at the first render only. A later value does not reach the draft.
   */
  start: LayoutDraft;
  limits: { maxCellRow: number; maxCellCol: number };
  /** The kinds of source that a cell can be meant for. */
  types?: readonly CellType[];
  /**
   * Its result is handed on as that of the dialog's own action.
   */
  save(draft: LayoutDraft): ReturnType<ActionDialogProps['act']>;
  /** Further fields of the layout, such as its margins. */
  children(draft: LayoutDraft, setDraft: (draft: LayoutDraft) => void): ReactNode;
}

/**
 * Compares the position alone, so a cell still counts as the same after its type or its span has
 * changed.
 */
const isSameCell = (a: GridCell, b: GridCell) => a.row === b.row && a.column === b.column;

/** The dialog in which a screen is divided into cells. A refused layout stays in it for another try. */
export function LayoutEditorDialog({ start, limits, types, save, children, ...dialog }: LayoutEditorDialogProps) {
  const formatMessage = useFormatMessage();
  const [draft, setDraft] = useState(start);
  // Holds the cells as they were when pressed, in the order of the presses. The first of them is
  // the one that a merge starts from.
  const [selected, setSelected] = useState<readonly DraftCell[]>([]);
  const { row, column } = getTemplateGrid(draft);
  const isSelected = (cell: GridCell) => selected.some((one) => isSameCell(one, cell));

  // For changes to the shape of the grid. The selection is emptied because its cells may have
  // moved, grown or gone. Setting a type calls setDraft directly instead, so the same cells stay
  // selected.
  function change(next: LayoutDraft): void {
    setDraft(next);
    setSelected([]);
  }

  // With types, a press adds the cell to the selection or takes it out. Without them, the first
  // press selects a cell and the second joins the two. A joined cell that is pressed while nothing
  // is selected is split, so it can only be the second partner of a join.
  function press(cell: DraftCell): void {
    if (types) setSelected(isSelected(cell) ? selected.filter((one) => !isSameCell(one, cell)) : [...selected, cell]);
    else if (selected[0]) change(joinCells(draft, selected[0], cell));
    else if (isJoined(cell)) change(splitCell(draft, cell));
    else setSelected([cell]);
  }

  // Completing a field with the number it already had must not clear the selection or rebuild the
  // cells.
  function setGrid(rows: number, columns: number): void {
    if (rows !== row || columns !== column) change(withGrid(draft, rows, columns));
  }

  return (
    <ActionDialog okId="common-action-save" act={() => save(draft)} {...dialog}>
      <div className="layout-numbers">
        <LayoutNumber
          labelId="top-toolbar-layout-row"
          value={row}
          min={1}
          max={limits.maxCellRow}
          onChange={(rows) => setGrid(rows, column)}
        />
        <LayoutNumber
          labelId="top-toolbar-layout-column"
          value={column}
          min={1}
          max={limits.maxCellCol}
          onChange={(columns) => setGrid(row, columns)}
        />
      </div>
      <div className="layout-cells" style={{ gridTemplate: `repeat(${row}, 1fr) / repeat(${column}, 1fr)` }}>
        {listDraftCells(draft).map((cell, place) => {
          // Undefined when there are no types or none fits the cell. The cell then shows its place
          // in the list, counted from 1.
          const type = types?.find(({ sourceType }) => sourceType === cell.sourceType);
          // Rows and columns count from 0 in the draft and from 1 in the label and in the CSS
          // grid, so the cell at row 0 and column 2 is announced as row 1, column 3.
          const label = formatMessage({ id: 'layer-layout-cell' }, { row: cell.row + 1, column: cell.column + 1 });
          const typeName = type && formatMessage({ id: type.labelId });
          return (
            <button
              type="button"
              className="list-row"
              key={`${cell.row} ${cell.column}`}
              aria-label={[label, typeName].filter(Boolean).join(', ')}
              aria-pressed={isSelected(cell)}
              style={{
                gridArea: `${cell.row + 1} / ${cell.column + 1} / span ${cell.rowSpan} / span ${cell.columnSpan}`,
              }}
              onClick={() => press(cell)}
            >
              {typeName ?? place + 1}
            </button>
          );
        })}
      </div>
      {types ? (
        <div className="layout-cell-tools">
          <KitButton
            disabled={selected.length < 2}
            onClick={() => {
              // Each join starts from the draft that the last one returned, so the first cell has
              // to be looked up again. With 0,0 and 0,1 and 1,0 selected, the second join must be
              // given the cell that already spans two columns, not the single one that was
              // pressed.
              const [first, ...others] = selected;
              if (first)
                change(others.reduce((joined, cell) => joinCells(joined, findCell(joined, first), cell), draft));
            }}
          >
            {formatMessage({ id: 'mvr-window-merge' })}
          </KitButton>
          <KitButton disabled={!selected.some(isJoined)} onClick={() => change(selected.reduce(splitCell, draft))}>
            {formatMessage({ id: 'mvr-window-split' })}
          </KitButton>
          <span className="spring" />
          {types.map(({ sourceType, labelId }) => (
            <KitButton key={sourceType} onClick={() => setDraft(setCellsType(draft, selected, sourceType))}>
              {formatMessage({ id: labelId })}
            </KitButton>
          ))}
        </div>
      ) : null}
      <p className="quiet">{formatMessage({ id: types ? 'mvr-template-hint' : 'layer-layout-join-hint' })}</p>
      {children(draft, setDraft)}
    </ActionDialog>
  );
}

/** Finds a cell as it is now. Joining it with another has made it larger. */
const findCell = (draft: LayoutDraft, cell: DraftCell) =>
  listDraftCells(draft).find(
    (one) =>
      one.row <= cell.row &&
      one.column <= cell.column &&
      one.row + one.rowSpan > cell.row &&
      one.column + one.columnSpan > cell.column,
  ) ?? cell;

/**
 * The label id serves both as the visible prefix and as the accessible name.
 */
interface LayoutNumberProps {
  labelId: MessageId;
  value: number;
  min: number;
  max: number;
  unit?: string;
  onChange(value: number): void;
}

/**
 * The upper bound gives way to a value that is already beyond it: with a max of 10 and a value of
 * 12, the field allows 12. A stored layout that exceeds the limits can thus be shown as it is.
 */
export function LayoutNumber({ labelId, value, min, max, unit, onChange }: LayoutNumberProps) {
  const label = useFormatMessage()({ id: labelId });
  return (
    <KitInputNumber
      value={value}
      min={min}
      max={Math.max(max, value)}
      aria-label={label}
      prefix={label}
      suffix={unit}
      style={{ width: '100%' }}
      onComplete={onChange}
    />
  );
}
