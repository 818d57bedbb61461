import { Spin } from 'antd';
import { Lock, Maximize2, Minimize2, PencilLine } from 'lucide-react';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { colon } from '../../../foundation/messages/colon';
import type { MessageId } from '../../../foundation/messages/lookup';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { formatSize } from '../../../foundation/utils/formatTiming';
import { pressPgmEdit } from '../../../scenes/switching/pgmEdit';
import { returnToCanvas } from '../canvasHost';
import { activateWindow } from '../gestures/selectOnCanvas';
import type { ViewWindow } from '../scene/canvasScene';
import { setFullscreenScreen } from '../scene/screenPaging';
import type { PlacedWindow } from '../startLayerCanvas';
import type { CanvasView } from '../view/CanvasView';
import { CaptureButton } from './CaptureButton';
import { CabinetView, LedTopBar } from './LedTopBar';
import { OutputNames } from './OutputNames';
import { ProgrammeAudio } from './ProgrammeAudio';
import { ResourceDisplay } from './ResourceDisplay';
import { ScreenResizeGrip } from './ScreenResizeGrip';
import { UDiskToolbars } from './UDiskToolbar';

interface ViewWindowProps extends PlacedWindow {
  view: CanvasView;
  isFullscreen: boolean;
}

/**
 * The title, buttons and notices of a window. It lies exactly over the window on the canvas, and lets the pointer
 * through except at its buttons.
 */
export function ViewWindowGUI({ window, rect, view, isFullscreen }: ViewWindowProps) {
  const formatMessage = useFormatMessage();
  const { guid, name, bounds, options, isActive, isPgmEdit, isProgrammeOpen } = window;
  const isProgramme = window.sceneType === RegionFlag.PGM;
  const scene = isProgramme ? 'PGM' : 'PVW';
  const labelOf = (id: MessageId) => `${name}${colon()}${formatMessage({ id })}`;

  return (
    <section
      className="view-window"
      aria-label={`${name} ${scene}`}
      data-guid={guid}
      data-scene={scene}
      data-active={isActive}
      data-edits-air={isProgramme && isPgmEdit && window.hasPreview}
      data-has-preview={window.hasPreview}
      style={{ left: rect.x, top: rect.y, width: rect.width, height: rect.height }}
    >
      <header>
        <button
          type="button"
          className="title"
          title={name}
          aria-pressed={isActive}
          onClick={() => activateWindow(window)}
        >
          {(options.showPGMPVMTag || window.hasPreview) && (
            <span className={`scene-tag tag ${isProgramme ? 'programme' : 'preview'}`}>{scene}</span>
          )}
          <span className={options.showScreenName ? 'name ellipsis' : 'name ellipsis quiet'}>{name}</span>
          <span className="size quiet">
            {isProgramme && window.hasPreview ? formatMessage({ id: 'canvas-on-air' }) : formatSize(bounds)}
          </span>
        </button>
        <ResourceDisplay guid={guid} cards={window.resources} />
        <LedTopBar window={window} />
        {isProgramme && options.showPGMEdit && (
          <button
            type="button"
            className="pgm-edit"
            role="switch"
            aria-checked={isProgrammeOpen}
            aria-label={labelOf('func-name-pgm-edit')}
            title={formatMessage({ id: 'canvas-pgm-edit-tip' })}
            onClick={(event) => {
              returnToCanvas(event);
              // The second click of a double click would take the first one back.
              if (event.detail !== 2) void pressPgmEdit(guid);
            }}
          >
            <PencilLine size={14} aria-hidden />
            <span>{formatMessage({ id: 'func-name-pgm-edit' })}</span>
          </button>
        )}
        {isProgramme && options.showLayerCapture && <CaptureButton window={window} />}
        {(options.showFullscreenButton || isFullscreen) && !(isProgramme && window.hasPreview) && (
          <IconButton
            size="small"
            icon={isFullscreen ? Minimize2 : Maximize2}
            label={labelOf(isFullscreen ? 'canvas-show-all' : 'canvas-show-alone')}
            onClick={() => {
              // The window that stays in view becomes the active one, so that no hidden one is edited.
              if (!isFullscreen) activateWindow(window);
              setFullscreenScreen(isFullscreen ? undefined : guid);
            }}
          />
        )}
      </header>
      <OutputNames window={window} />
      <UDiskToolbars window={window} />
      <CabinetView window={window} />
      {window.programmeAudio && <ProgrammeAudio audio={window.programmeAudio} />}
      <WindowStates window={window} />
      {isProgramme && !isFullscreen && <ScreenResizeGrip window={window} view={view} />}
    </section>
  );
}

/** The states that the operator must know about the window before anything else. */
export function WindowStates({ window }: { window: ViewWindow }) {
  const formatMessage = useFormatMessage();
  const { isFrozen, isBlack, isPgmEdit, isLocked, busyTips, isVeiled, offlineDevices, unknownDevices, notice } = window;
  return (
    <div className="states" data-veiled={isVeiled}>
      <div className="marks">
        {isLocked && (
          <mark className="tag locked">
            <Lock size="0.9em" aria-hidden /> {formatMessage({ id: 'top-toolbar-locked' })}
          </mark>
        )}
        {isPgmEdit && window.hasPreview && (
          <mark className="tag editing">{formatMessage({ id: 'func-name-pgm-edit' })}</mark>
        )}
        {isFrozen && <mark className="tag frozen">FRZ</mark>}
        {isBlack && <mark className="tag black">FTB</mark>}
      </div>
      <div role="status">
        {isFrozen && <p className="still">{formatMessage({ id: 'canvas-frozen' })}</p>}
        {offlineDevices.map((deviceName) => (
          <p key={deviceName} className="offline">
            {formatMessage({ id: 'canvas-device-offline' }, { deviceName })}
          </p>
        ))}
        {unknownDevices.map((deviceName) => (
          <p key={deviceName} className="offline">
            {formatMessage({ id: 'canvas-device-unknown' }, { deviceName })}
          </p>
        ))}
        {busyTips.map((tip) => (
          <p key={tip}>
            <Spin size="small" /> {tip}
          </p>
        ))}
      </div>
      {notice && (
        <p role="alert" className="notice">
          {notice}
        </p>
      )}
    </div>
  );
}
