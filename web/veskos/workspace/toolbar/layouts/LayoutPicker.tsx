import { Alert } from 'antd';
import { LayoutDashboard, Pencil, Trash2 } from 'lucide-react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import type { TemplateLimits } from '../../../device/capabilities/placementFeatures';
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
import { type LayoutDialog, nameLayout } from './LayoutDialogs';
import { LayoutThumbnail } from './LayoutThumbnail';
import './layouts.css';

interface LayoutPickerProps {
  screen: ScreenRecord;
  limits: TemplateLimits;
  /** Why no layout can be applied now. */
  obstacle: string | undefined;
  /** Opens a dialog about a layout. */
  onOpen(dialog: LayoutDialog): void;
}

type Subject = { kind: 'edit'; template?: LayerTemplate } | { kind: 'delete'; template: LayerTemplate };

/** The layouts of a device, to be applied to a screen. */
export function LayoutPicker({ screen, limits, obstacle, onOpen }: LayoutPickerProps) {
  const formatMessage = useFormatMessage();
  const { sn } = screen;
  const area = getShareWindow(screen, sn);
  const { templates, failure } = useLayouts(layerLayouts, sn);
  const activated = useEditorStore(({ activatedScreen }) => activatedScreen);
  const load = () => void layerLayouts.load(sn);

  function drawPanel(close: () => void) {
    const open = (subject: Subject) => () => {
      close();
      onOpen({ ...subject, sn, area, limits });
    };
    const drawTile = (template: LayerTemplate) => {
      const name = nameLayout(template);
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
    </>
  );
}
