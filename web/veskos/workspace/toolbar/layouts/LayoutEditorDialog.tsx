import { useState } from 'react';
import type { Size } from '../../../../common/geometry/shapes';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { TemplateLimits } from '../../../device/capabilities/placementFeatures';
import { getTemplateGrid } from '../../../device/placement/templateCells';
import { LAYER_WINDOW_BOUNDS } from '../../../foundation/tables/canvasLimits';
import type { GridCell, LayerTemplate } from '../../../foundation/types/layerTemplate';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import {
  isJoined,
  joinCells,
  listDraftCells,
  newLayoutDraft,
  splitCell,
  toLayoutDraft,
  withGrid,
} from '../../../layers/layouts/layoutDraft';
import { toolbarActionHandlers } from '../toolbarActionHandlers';

interface LayoutEditorDialogProps {
  sn: string;
  /** What the layout divides. */
  area: Size;
  limits: TemplateLimits;
  /** Absent for a new one. */
  template?: LayerTemplate;
  onClose(): void;
}

const MARGINS = [
  ['left', 'layer-attr-mask-left', 'width'],
  ['right', 'layer-attr-mask-right', 'width'],
  ['top', 'layer-attr-mask-up', 'height'],
  ['bottom', 'layer-attr-mask-down', 'height'],
] as const;

export function LayoutEditorDialog({ sn, area, limits, template, onClose }: LayoutEditorDialogProps) {
  const formatMessage = useFormatMessage();
  const [draft, setDraft] = useState(() =>
    template ? toLayoutDraft(template) : newLayoutDraft(limits.defaultRow, limits.defaultCol),
  );
  const [anchor, setAnchor] = useState<GridCell>();
  const { row, column } = getTemplateGrid(draft);
  const isAnchor = (cell: GridCell) => cell.row === anchor?.row && cell.column === anchor.column;
  /** Both margins at their largest still leave every cell the size of a layer. */
  const maxMargin = {
    width: Math.floor((area.width - limits.maxCellCol * LAYER_WINDOW_BOUNDS.minw) / 2),
    height: Math.floor((area.height - limits.maxCellRow * LAYER_WINDOW_BOUNDS.minh) / 2),
  };

  function press(cell: GridCell): void {
    if (anchor) setDraft(joinCells(draft, anchor, cell));
    else if (isJoined(cell)) setDraft(splitCell(draft, cell));
    setAnchor(anchor || isJoined(cell) ? undefined : cell);
  }

  function setGrid(rows: number, columns: number): void {
    if (rows === row && columns === column) return;
    setAnchor(undefined);
    setDraft(withGrid(draft, rows, columns));
  }

  const numberField = (
    label: string,
    value: number,
    min: number,
    max: number,
    set: (value: number) => void,
    unit?: string,
  ) => (
    <KitInputNumber
      key={label}
      {...{ value, min }}
      max={Math.max(max, value)}
      aria-label={label}
      prefix={label}
      suffix={unit}
      style={{ width: '100%' }}
      onComplete={set}
    />
  );

  return (
    <ActionDialog
      titleId={template ? 'top-toolbar-layout-custom' : 'layer-layout-new'}
      okId="common-action-save"
      act={() =>
        template
          ? toolbarActionHandlers.onEditTemplate({ sn, templateId: template.templateId, draft })
          : toolbarActionHandlers.onCreateTemplate({ sn, draft })
      }
      onClose={onClose}
    >
      <div className="layout-numbers">
        {numberField(formatMessage({ id: 'top-toolbar-layout-row' }), row, 1, limits.maxCellRow, (rows) =>
          setGrid(rows, column),
        )}
        {numberField(formatMessage({ id: 'top-toolbar-layout-column' }), column, 1, limits.maxCellCol, (columns) =>
          setGrid(row, columns),
        )}
      </div>
      <div className="layout-cells" style={{ gridTemplate: `repeat(${row}, 1fr) / repeat(${column}, 1fr)` }}>
        {listDraftCells(draft).map((cell, place) => (
          <button
            type="button"
            className="list-row"
            key={`${cell.row} ${cell.column}`}
            aria-label={formatMessage({ id: 'layer-layout-cell' }, { row: cell.row + 1, column: cell.column + 1 })}
            aria-pressed={isAnchor(cell)}
            style={{
              gridArea: `${cell.row + 1} / ${cell.column + 1} / span ${cell.rowSpan} / span ${cell.columnSpan}`,
            }}
            onClick={() => press(cell)}
          >
            {place + 1}
          </button>
        ))}
      </div>
      <p className="quiet">{formatMessage({ id: 'layer-layout-join-hint' })}</p>
      {limits.showMarginOut && (
        <div className="layout-numbers narrow-fields">
          <span className="quiet">{formatMessage({ id: 'layer-layout-margin' })}</span>
          {MARGINS.map(([edge, id, side]) =>
            numberField(
              formatMessage({ id }),
              draft.margin[edge],
              0,
              maxMargin[side],
              (pixels) => setDraft({ ...draft, margin: { ...draft.margin, [edge]: pixels } }),
              'px',
            ),
          )}
        </div>
      )}
    </ActionDialog>
  );
}
