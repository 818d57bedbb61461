import type { ReactNode } from 'react';
import { useKitMessage } from '../../config/useKitMessage';
import { KitIcon, type KitIconName } from '../iconFont';
import { useFillsDisplay } from './useFillsDisplay';
import './titleBar.css';

/** What the buttons of a title bar do to its window. */
export interface WindowActions {
  minimize(): void;
  maximize(): void;
  restore(): void;
  close(): void;
}

interface TitleBarProps {
  title: ReactNode;
  /** What the buttons do. Absent in an ordinary browser, where the page has no window of its own. */
  actions?: WindowActions;
  /** The page's own controls, which stand before the buttons of the window. */
  children?: ReactNode;
}

/** The bar at the top of a window beside the main one. */
export function TitleBar({ title, actions, children }: TitleBarProps) {
  const formatMessage = useKitMessage();
  const isMaximized = useFillsDisplay();
  const draw = (textId: string, icon: KitIconName, onClick: () => void) => {
    const label = formatMessage(textId);
    return (
      <button type="button" aria-label={label} title={label} onClick={onClick}>
        <KitIcon type={icon} />
      </button>
    );
  };
  return (
    <header className="window-title-bar">
      <h1 className="ellipsis">{title}</h1>
      {children}
      {actions && draw('control.minimize', 'icon-subtract-line', actions.minimize)}
      {actions &&
        (isMaximized
          ? draw('control.restore', 'frame-restore', actions.restore)
          : draw('control.maximize', 'frame-maximize', actions.maximize))}
      {actions && draw('control.close', 'icon-close-line', actions.close)}
    </header>
  );
}
