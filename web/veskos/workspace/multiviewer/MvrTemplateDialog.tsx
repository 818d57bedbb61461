/*
 * Wraps the general layout editor for the templates of a multiviewer. It reads the limits of the
 * device, makes a starting draft from the given template or from the default rows and columns, and
 * adds the margin fields that the device allows. The editor keeps the draft while it changes and
 * calls save with the result, which goes to the shared template library as an edit or as a new
 * entry.
 */
import { useState } from 'react';
import { readMvrTemplateLimits } from '../../device/capabilities/placementFeatures';
import { LayerSourceType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import { listDraftCells, newLayoutDraft, toLayoutDraft } from '../../layers/layouts/layoutDraft';
import { type LayoutDraft, mvrTemplates } from '../../layers/layouts/layoutLibrary';
import { type CellType, LayoutEditorDialog, LayoutNumber } from '../toolbar/layouts/LayoutEditorDialog';

/**
 * Offered to the editor when the limits have showType set. Otherwise the editor gets no types at
 * all.
 */
const CELL_TYPES: readonly CellType[] = [
  { sourceType: LayerSourceType.input, labelId: 'layer-source-tab-input' },
  { sourceType: LayerSourceType.PGM, labelId: 'mvr-cell-pgm' },
  { sourceType: LayerSourceType.PVW, labelId: 'mvr-cell-pvw' },
];

interface MvrTemplateDialogProps {
  sn: string;
  /** The template to change, or nothing for a new one. */
  template?: LayerTemplate;
  onClose(): void;
}

/** The editor for the templates of a multiviewer. */
export function MvrTemplateDialog({ sn, template, onClose }: MvrTemplateDialogProps) {
  const limits = readMvrTemplateLimits(readDeviceXml(sn), readDeviceBaseInfo(sn)?.mode?.workMode);
  // The initializer runs once, on mount. Later changes to the template or the limits do not
  // replace the draft that the operator is working on.
  const [start] = useState(() =>
    template ? toLayoutDraft(template) : newLayoutDraft(limits.defaultRow, limits.defaultCol),
  );

  // Whether a template was given decides between edit and create. The promise of the library goes
  // back to the editor.
  function save(draft: LayoutDraft) {
    const modelType = template ? 'edit' : 'add';
    logger.info('[MVR][templateSubmit]', { sn, selectTemplateId: template?.templateId, modelType });
    // The editor treats a joined cell like any other.
    const whole = { ...draft, cells: listDraftCells(draft), combinationData: [] };
    // Both calls get the flattened draft, in which listDraftCells has read the joined cells before
    // combinationData is emptied. Sending the original draft would keep the joins apart from the
    // cells.
    return template ? mvrTemplates.edit({ sn, template, draft: whole }) : mvrTemplates.create({ sn, draft: whole });
  }

  // The outer margin is one number for four edges: the field shows the left one and writes all of
  // them. Entering 10 on a template with margins 4, 6, 4, 6 makes each edge 10, while leaving the
  // field alone keeps them unequal.
  return (
    <LayoutEditorDialog
      titleId={template ? 'top-toolbar-layout-custom' : 'mvr-template-new'}
      start={start}
      limits={limits}
      save={save}
      onClose={onClose}
      types={limits.showType ? CELL_TYPES : undefined}
    >
      {(draft, setDraft) => (
        <div className="layout-numbers narrow-fields">
          {limits.showMarginOuter && (
            <LayoutNumber
              labelId="mvr-margin-outer"
              min={0}
              max={limits.maxMargin}
              unit="px"
              value={draft.margin.left}
              onChange={(edge) => setDraft({ ...draft, margin: { left: edge, right: edge, top: edge, bottom: edge } })}
            />
          )}
          {limits.showMarginInner && (
            <LayoutNumber
              labelId="mvr-margin-inner"
              min={0}
              max={limits.maxMargin}
              unit="px"
              value={draft.cellGap}
              onChange={(cellGap) => setDraft({ ...draft, cellGap })}
            />
          )}
        </div>
      )}
    </LayoutEditorDialog>
  );
}
