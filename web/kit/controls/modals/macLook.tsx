import { KitIcon } from '../iconFont';

/** The dialog properties that give the close button of macOS; none on other systems. */
export function getMacLook() {
  if (!window.desktopBridge?.isMacOS()) return undefined;
  return {
    className: 'mac-modal',
    closeIcon: (
      <span className="mac-close">
        <span className="close-normal" />
        <KitIcon type="icon-close-line" className="close-hover" />
      </span>
    ),
  };
}
