import type { Size } from '../../../../common/geometry/shapes';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { TemplateLimits } from '../../../device/capabilities/placementFeatures';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { getTemplateGrid } from '../../../device/placement/templateCells';
import { formatMessage } from '../../../foundation/messages/lookup';
import type { LayerTemplate } from '../../../foundation/types/layerTemplate';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { isCustomLayout } from '../../../layers/layouts/layoutLibrary';
import { toolbarActionHandlers } from '../toolbarActionHandlers';
import { LayerLayoutDialog } from './LayerLayoutDialog';

/** An open dialog about a layout, with the device and the area for which it was opened. */
export type LayoutDialog = { sn: string; area: Size; limits: TemplateLimits } & (
  | { kind: 'edit'; template?: LayerTemplate }
  | { kind: 'delete'; template: LayerTemplate }
);

export function nameLayout(template: LayerTemplate): string {
  const { row, column } = getTemplateGrid(template);
  return isCustomLayout(template)
    ? formatMessage({ id: 'layer-layout-custom-name' }, { number: template.templateId })
    : `${row}×${column}`;
}

/**
 * Draws the dialog about a layout. It stays with its device, whatever screens are chosen for the show meanwhile, since it may
 * hold a draft.
 */
export function LayoutDialogs({ dialog, onClose }: { dialog: LayoutDialog; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const { sn, area, limits, kind, template } = dialog;
  useProjectEnd([sn], onClose);
  if (kind === 'edit')
    return <LayerLayoutDialog sn={sn} area={area} limits={limits} template={template} onClose={onClose} />;
  return (
    <ActionDialog
      titleId="layer-layout-delete"
      okId="common-delete"
      isDangerous
      act={() => toolbarActionHandlers.onDeleteTemplate({ sn, templates: [template] })}
      onClose={onClose}
    >
      <strong>{nameLayout(template)}</strong>
      <p>{formatMessage({ id: 'mvr-template-delete-tips' })}</p>
    </ActionDialog>
  );
}
