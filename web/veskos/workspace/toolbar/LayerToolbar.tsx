import { Sun, Volume2, VolumeX } from 'lucide-react';
import { useState } from 'react';
import { readTemplateLimits } from '../../device/capabilities/placementFeatures';
import { isOnAll } from '../../device/screenRules/commonState';
import { ToolbarActionId as Action, getToolbarTooltipId } from '../../foundation/enums/messages';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { HISTORY_TOOLS, LOCK_TOOLS } from '../../foundation/tables/toolGroups';
import { IconButton } from '../../foundation/ui/IconButton';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { TOOL_ICONS } from '../../foundation/ui/toolIcons';
import { useShortcuts } from '../../foundation/ui/useShortcuts';
import { layerHistoryAtom, redoLayerEdit, undoLayerEdit } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { useToolObstacles } from '../../layers/placement/toolbarState';
import { ArrangeTools } from './ArrangeTools';
import { BackgroundTool } from './BackgroundTool';
import { CommandMenu } from './CommandMenu';
import { type LayoutDialog, LayoutDialogs } from './layouts/LayoutDialogs';
import { LayoutPicker } from './layouts/LayoutPicker';
import { RemoveTools } from './RemoveTools';
import { ScreenAudioPanel } from './ScreenAudioPanel';
import { ScreenBrightnessPanel } from './ScreenBrightnessPanel';
import { ToolButton } from './ToolMenu';
import { ToolPopover } from './ToolPopover';
import { toolbarActionHandlers as handlers } from './toolbarActionHandlers';
import { useHiddenToolbarMenus } from './useHiddenToolbarMenus';
import { ViewTools } from './ViewTools';
import './layerToolbar.css';

/** The bar above the canvas, with the page's keys for what it offers. */
export function LayerToolbar() {
  const formatMessage = useFormatMessage();
  const screen = useEditorStore(({ activatedScreenData }) => activatedScreenData);
  const description = useDeviceSection(screen?.sn, DeviceStoreKey.xml);
  const hidden = useHiddenToolbarMenus(screen);
  const limits = readTemplateLimits(description);
  const obstacles = useToolObstacles();
  const [dialog, openDialog] = useState<LayoutDialog>();

  return (
    <Toolbar label={formatMessage({ id: 'layer-tool-bar' })}>
      <HistoryTools />
      <hr />
      <ArrangeTools obstacles={obstacles} hidden={hidden} />
      {screen && limits && (
        <LayoutPicker
          screen={screen}
          limits={limits}
          obstacle={obstacles.layout && formatMessage({ id: obstacles.layout })}
          onOpen={openDialog}
        />
      )}
      {dialog && <LayoutDialogs dialog={dialog} onClose={() => openDialog(undefined)} />}
      <hr />
      <RemoveTools obstacles={obstacles} />
      <hr />
      <BackgroundTool />
      <SenseLock />
      {screen && !hidden.brightness && (
        <ToolPopover icon={Sun} label={formatMessage({ id: 'brightness' })}>
          <ScreenBrightnessPanel key={screen.guid} screen={screen} offersNits={!hidden.nits} />
        </ToolPopover>
      )}
      {screen && !hidden.screenAudioSetting && (
        <ToolPopover
          icon={isOnAll(screen, ({ audio }) => audio.isMute) ? VolumeX : Volume2}
          label={formatMessage({ id: 'audio-setting' })}
        >
          <ScreenAudioPanel key={screen.guid} screen={screen} />
        </ToolPopover>
      )}
      {screen && !hidden.cmd && <CommandMenu screen={screen} />}
      <div className="view-tools">
        <ViewTools offersReset={!hidden.resetView} />
      </div>
    </Toolbar>
  );
}

function HistoryTools() {
  const { canUndo, canRedo } = useAtomValue(layerHistoryAtom);
  useShortcuts({ 'Ctrl+Z': () => undoLayerEdit(), 'Ctrl+Y': () => redoLayerEdit() });
  const lock = useEditorStore(({ screenSenseLock }) => (screenSenseLock ? 'page.screen.screenLocked' : undefined));
  const steps = {
    [Action.cancel]: { run: undoLayerEdit, obstacleId: lock ?? (canUndo ? undefined : 'layer-tool-no-undo') },
    [Action.redo]: { run: redoLayerEdit, obstacleId: lock ?? (canRedo ? undefined : 'layer-tool-no-redo') },
  } as const;
  return HISTORY_TOOLS.map((action) => (
    <ToolButton key={action} labelId={getToolbarTooltipId(action)} icon={TOOL_ICONS[action]} {...steps[action]} />
  ));
}

function SenseLock() {
  const formatMessage = useFormatMessage();
  const isLocked = useEditorStore(({ screenSenseLock }) => screenSenseLock);
  const [locked, unlocked] = LOCK_TOOLS;
  return (
    <IconButton
      className="sense-lock"
      icon={TOOL_ICONS[isLocked ? locked : unlocked]}
      label={formatMessage({ id: 'layer-tool-lock-screens' })}
      aria-pressed={isLocked}
      onMouseDown={keepOnCanvas}
      onClick={handlers.onLock}
    />
  );
}
