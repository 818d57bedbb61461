import { type KeyboardEvent, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isKeyTaken } from '../../foundation/ui/useShortcuts';
import { ConnectorDragBox } from '../allocation/ConnectorDragBox';
import { InterfaceBar } from '../allocation/InterfaceBar';
import { OutputReplaceConfirm } from '../allocation/OutputReplaceConfirm';
import { startCreateScreen } from '../lifecycle/saveScreen';
import { useScreenStore } from '../stores/screenStore';
import { handleOutputKey } from './handleOutputKey';
import { LcdScreenTopToolbar } from './LcdScreenTopToolbar';
import { ScreenVersionMismatchNotice } from './ScreenVersionMismatchNotice';
import { ScreenView } from './ScreenView';
import './outputEditor.css';

/** The middle of the screen page: the tools, the screens with their outputs, and the connectors. */
export function ScreenWorkArea() {
  const formatMessage = useFormatMessage();
  const views = useScreenStore((state) => state.controlScreenList);
  const isLoading = useScreenStore((state) => state.fetchingScreenListCount > 0);
  const [isPanning, setPanning] = useState(false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it takes the keys of the controls inside.
    <div className="screen-work-area" onKeyDown={onKeyDown}>
      <LcdScreenTopToolbar isPanning={isPanning} onPanning={setPanning} />
      <ScreenVersionMismatchNotice />
      <div className="screen-views">
        {views.map(({ id, domId }) => (
          <ScreenView key={id} guid={id} domId={domId} isPanning={isPanning} single={views.length > 1} />
        ))}
        {views.length === 0 && !isLoading && (
          <NoSelectionView icon="nav-screens" message={formatMessage({ id: 'create-screen-tips' })}>
            <KitButton type="primary" onClick={() => startCreateScreen('screen')}>
              {formatMessage({ id: 'screen-normal-create' })}
            </KitButton>
          </NoSelectionView>
        )}
      </div>
      <InterfaceBar />
      <ConnectorDragBox />
      <OutputReplaceConfirm />
    </div>
  );
}

/**
 * Handles keys for the outputs, only within this area: Delete in the screen list must never take an output off the
 * wall.
 */
function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
  const isInside = event.target instanceof Node && event.currentTarget.contains(event.target);
  if (isInside && !isKeyTaken(event.nativeEvent) && handleOutputKey(event)) event.preventDefault();
}
