import { KitIcon } from '../iconFont';

/** The properties that give a dialog the close button of macOS. There are none on other systems. */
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
