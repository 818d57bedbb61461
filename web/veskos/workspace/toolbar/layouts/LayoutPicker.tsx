import { Alert } from 'antd';
import { LayoutDashboard, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import type { TemplateLimits } from '../../../device/capabilities/placementFeatures';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { getTemplateGrid } from '../../../device/placement/templateCells';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { LayerTemplate } from '../../../foundation/types/layerTemplate';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { isGridLayout } from '../../../layers/layouts/layoutDraft';
import { isCustomLayout, layerLayouts } from '../../../layers/layouts/layoutLibrary';
import { useLayouts } from '../../../layers/layouts/useLayouts';
import { getShareWindow } from '../../../layers/placement/placeLayers';
import { ToolPopover } from '../ToolPopover';
import { toolbarActionHandlers } from '../toolbarActionHandlers';
import { LayerLayoutDialog } from './LayerLayoutDialog';
import { LayoutThumbnail } from './LayoutThumbnail';
import './layouts.css';

interface LayoutPickerProps {
  screen: ScreenRecord;
  limits: TemplateLimits;
  /** Why no layout can be applied now. */
  obstacle: string | undefined;
}

type OpenDialog = { kind: 'edit'; template?: LayerTemplate } | { kind: 'delete'; template: LayerTemplate };

/**
 * The layouts of a device, to be applied to a screen. The device has to be their `key`, so that no dialog outlasts the
 * device whose layout it shows.
 */
export function LayoutPicker({ screen, limits, obstacle }: LayoutPickerProps) {
  const formatMessage = useFormatMessage();
  const { sn } = screen;
  const area = getShareWindow(screen, sn);
  const { templates, failure } = useLayouts(layerLayouts, sn);
  const activated = useEditorStore(({ activatedScreen }) => activatedScreen);
  const [dialog, setDialog] = useState<OpenDialog>();
  const load = () => void layerLayouts.load(sn);
  const closeDialog = () => setDialog(undefined);
  useProjectEnd(dialog ? [sn] : [], closeDialog);

  function nameOf(template: LayerTemplate): string {
    const { row, column } = getTemplateGrid(template);
    return isCustomLayout(template)
      ? formatMessage({ id: 'layer-layout-custom-name' }, { number: template.templateId })
      : `${row}×${column}`;
  }

  function drawPanel(close: () => void) {
    const open = (next: OpenDialog) => () => {
      close();
      setDialog(next);
    };
    const drawTile = (template: LayerTemplate) => {
      const name = nameOf(template);
      return (
        <li key={`${template.templateIdObj.type} ${template.templateId}`}>
          <button
            type="button"
            className="apply list-row"
            aria-label={formatMessage({ id: 'layer-layout-apply' }, { name })}
            aria-current={template === layerLayouts.findApplied(sn, screen)}
            disabled={Boolean(obstacle)}
            title={obstacle}
            onClick={() => {
              close();
              void toolbarActionHandlers.onChangeTemplate(template);
            }}
          >
            <LayoutThumbnail template={template} screen={area} />
            <span className="ellipsis">{name}</span>
          </button>
          {isCustomLayout(template) && isGridLayout(template) && (
            <IconButton
              size="small"
              icon={Pencil}
              label={`${formatMessage({ id: 'common-action-edit' })} ${name}`}
              onClick={open({ kind: 'edit', template })}
            />
          )}
          {isCustomLayout(template) && (
            <IconButton
              size="small"
              icon={Trash2}
              label={`${formatMessage({ id: 'common-delete' })} ${name}`}
              onClick={open({ kind: 'delete', template })}
            />
          )}
        </li>
      );
    };
    return (
      <>
        {obstacle && <span className="quiet">{obstacle}</span>}
        {screen.deviceList.length > 1 && (
          <span className="quiet">
            {formatMessage({ id: 'layer-layout-share' }, { deviceName: readDeviceBaseInfo(sn)?.deviceName ?? sn })}
          </span>
        )}
        {failure && <Alert type="error" showIcon title={describeRefusal(failure)} />}
        {failure && <KitButton onClick={load}>{formatMessage({ id: 'layer-layout-read-again' })}</KitButton>}
        {!failure && !templates?.length && (
          <span className="quiet">
            {formatMessage({ id: templates ? 'layer-layout-none' : 'layer-layout-loading' })}
          </span>
        )}
        <ul className="layout-tiles">{templates?.map(drawTile)}</ul>
        <KitButton
          iconType="addLine"
          aria-label={formatMessage({ id: 'layer-layout-new' })}
          onClick={open({ kind: 'edit' })}
        >
          {formatMessage({ id: 'layer-layout-new' })}
        </KitButton>
      </>
    );
  }

  return (
    <>
      {/* The panel closes when a key of the desk activates another screen or region, for which it was not opened. */}
      <ToolPopover
        key={`${activated?.guid} ${activated?.sceneType}`}
        icon={LayoutDashboard}
        label={formatMessage({ id: 'common-layout' })}
        onOpen={load}
      >
        {drawPanel}
      </ToolPopover>
      {dialog?.kind === 'edit' && (
        <LayerLayoutDialog {...{ sn, area, limits }} template={dialog.template} onClose={closeDialog} />
      )}
      {dialog?.kind === 'delete' && (
        <ActionDialog
          titleId="layer-layout-delete"
          okId="common-delete"
          isDangerous
          act={() => toolbarActionHandlers.onDeleteTemplate({ sn, templates: [dialog.template] })}
          onClose={closeDialog}
        >
          <strong>{nameOf(dialog.template)}</strong>
          <p>{formatMessage({ id: 'mvr-template-delete-tips' })}</p>
        </ActionDialog>
      )}
    </>
  );
}
