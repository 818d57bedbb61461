import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { KitIcon, type KitIconName } from '../../../kit/controls/iconFont';
import { KitConfirm } from '../../../kit/controls/modals';
import { useFillsDisplay } from '../../../kit/controls/titleBar';
import { isHardwareConsole } from '../../api/files/chooseFiles';
import { isPresent } from '../../desk/windows/windowPresence';
import { askBeforeClosing, leaveWindow } from '../../foundation/instances/leaveWindow';
import type { MessageId } from '../../foundation/messages/lookup';
import { isHalfScreenSource, splitLayoutStore } from '../../foundation/stores/splitLayout';
import { hasUnsavedEdit } from '../../foundation/ui/DiscardGuard';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The buttons for the console's window. A page in an ordinary browser has none. */
export function WindowButtons() {
  const formatMessage = useFormatMessage();
  const isMaximized = useFillsDisplay();
  const isBesideAnother = useStore(splitLayoutStore, ({ source }) => isHalfScreenSource(source));
  const bridge = window.desktopBridge;
  const question = useRef<ReturnType<typeof KitConfirm>>(undefined);

  async function askToQuit(): Promise<void> {
    const isLayoutLost = await isPresent('unsaved-layout');
    // The desktop's button can be pressed under the question too.
    question.current?.destroy();
    question.current = KitConfirm({
      centered: true,
      title: formatMessage({ id: 'frame-quit' }),
      content: (
        <>
          <p>{formatMessage({ id: 'frame-quit-confirm' })}</p>
          {hasUnsavedEdit() && <p role="alert">{formatMessage({ id: 'frame-unsaved-edit' })}</p>}
          {isLayoutLost && <p role="alert">{formatMessage({ id: 'frame-quit-unsaved-layout' })}</p>}
        </>
      ),
      okText: formatMessage({ id: 'frame-quit' }),
      cancelText: formatMessage({ id: 'common-action-cancel' }),
      okButtonProps: { danger: true },
      // The focus is on Cancel: a stray Enter must not end the show.
      focusable: { autoFocusButton: 'cancel' },
      onOk: () => void bridge?.winClose(),
    });
  }
  const quit = () => leaveWindow(() => void askToQuit());
  useEffect(() => askBeforeClosing(quit, hasUnsavedEdit));
  if (!bridge) return null;

  const draw = (id: string, icon: KitIconName, textId: MessageId, onClick: () => unknown) => {
    const label = formatMessage({ id: textId });
    return (
      <button type="button" id={id} className="bar-button" aria-label={label} title={label} onClick={onClick}>
        <KitIcon type={icon} />
      </button>
    );
  };

  return (
    <div className="window-buttons">
      {!bridge.config?.isTab && draw('minimize', 'icon-subtract-line', 'common-operation-min', () => bridge.winMin())}
      {/* A larger window would cover the multiviewer or the companion, and their keys would not know. */}
      {!bridge.config?.isTab &&
        !isMaximized &&
        !isBesideAnother &&
        draw('maximize', 'frame-maximize', 'common-operation-max', () => bridge.winMax())}
      {/* On a hardware console the window is all that the operator has. */}
      {!bridge.config?.isTab &&
        isMaximized &&
        !isHardwareConsole() &&
        draw('restore', 'frame-restore', 'common-operation-max-dropdown', () => bridge.winRestore())}
      {draw('quit', 'icon-close-line', 'frame-quit', quit)}
    </div>
  );
}
