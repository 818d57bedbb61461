/*
 * Opens the layout editor for layers, either with the draft of an existing layout or with a new
 * one of the default rows and columns. The shared dialog holds the draft and its cells, and this
 * component adds the fields for the margins and chooses the handler for saving. The presence of a
 * template decides the draft, the title and that handler together.
 */
import { useState } from 'react';
import type { Size } from '../../../../common/geometry/shapes';
import type { TemplateLimits } from '../../../device/capabilities/placementFeatures';
import { LAYER_WINDOW_BOUNDS } from '../../../foundation/tables/canvasLimits';
import type { LayerTemplate } from '../../../foundation/types/layerTemplate';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { newLayoutDraft, toLayoutDraft } from '../../../layers/layouts/layoutDraft';
import { toolbarActionHandlers } from '../toolbarActionHandlers';
import { LayoutEditorDialog, LayoutNumber } from './LayoutEditorDialog';

interface LayerLayoutDialogProps {
  /**
   * The device whose layouts are changed. It goes to the handler along with the draft.
   */
  sn: string;
  /** The size of the area that the layout divides. */
  area: Size;
  /**
   * Gives the default grid of a new layout, the largest grid, and whether the margins can be set
   * at all.
   */
  limits: TemplateLimits;
  /** The layout to change, or nothing for a new one. */
  template?: LayerTemplate;
  onClose(): void;
}

/**
 * The last entry names the side of the area that the margin takes from, and so the bound that
 * applies: left and right share that for the width.
 */
const MARGINS = [
  ['left', 'layer-attr-mask-left', 'width'],
  ['right', 'layer-attr-mask-right', 'width'],
  ['top', 'layer-attr-mask-up', 'height'],
  ['bottom', 'layer-attr-mask-down', 'height'],
] as const;

/** The editor for the layouts of layers. */
export function LayerLayoutDialog({ sn, area, limits, template, onClose }: LayerLayoutDialogProps) {
  const formatMessage = useFormatMessage();
  // The initializer runs once, so a template that changes while the dialog is open does not
  // replace the draft.
  const [start] = useState(() =>
    template ? toLayoutDraft(template) : newLayoutDraft(limits.defaultRow, limits.defaultCol),
  );
  /** Even the largest margins leave every cell the size of a layer. */
  const maxMargin = {
    width: Math.floor((area.width - limits.maxCellCol * LAYER_WINDOW_BOUNDS.minw) / 2),
    height: Math.floor((area.height - limits.maxCellRow * LAYER_WINDOW_BOUNDS.minh) / 2),
  };
  // The bounds above are halved because two opposite margins share one side. They count with the
  // largest grid instead of the current one, so a margin still fits after columns are added. For a
  // width of 1920, at most 4 columns and a least width of 64, each margin may reach (1920 - 256) /
  // 2 = 832.
  return (
    <LayoutEditorDialog
      titleId={template ? 'top-toolbar-layout-custom' : 'layer-layout-new'}
      start={start}
      limits={limits}
      onClose={onClose}
      save={(draft) =>
        template
          ? toolbarActionHandlers.onEditTemplate({ sn, template, draft })
          : toolbarActionHandlers.onCreateTemplate({ sn, draft })
      }
    >
      {(draft, setDraft) =>
        limits.showMarginOut && (
          <div className="layout-numbers narrow-fields">
            <span className="quiet">{formatMessage({ id: 'layer-layout-margin' })}</span>
            {MARGINS.map(([edge, labelId, side]) => (
              <LayoutNumber
                key={edge}
                labelId={labelId}
                min={0}
                max={maxMargin[side]}
                unit="px"
                value={draft.margin[edge]}
                onChange={(pixels) => setDraft({ ...draft, margin: { ...draft.margin, [edge]: pixels } })}
              />
            ))}
          </div>
        )
      }
    </LayoutEditorDialog>
  );
}
