/*
 * Opens antd's confirm dialog from plain code. The time of the call counts as the moment of
 * opening, so both buttons drop a second tap that follows too soon, and the caller's own button
 * properties are spread last and win.
 */
import { Modal, type ModalFuncProps } from 'antd';
import { cloneElement, isValidElement, type ReactNode } from 'react';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import { ignoreSecondTap } from './secondTap';
import './modals.css';

/** Asks a question from code. The dialog has the page's theme and language. */
export function KitConfirm(config: ModalFuncProps) {
  const secondTapIgnored = ignoreSecondTap();
  return Modal.confirm({
    ...config,
    okButtonProps: { ...secondTapIgnored, ...config.okButtonProps },
    cancelButtonProps: { ...secondTapIgnored, ...config.cancelButtonProps },
    icon: config.title ? chooseIcon(config.icon) : null,
    className: joinClasses('fenn-confirm-modal', config.className),
  });
}

function chooseIcon(icon: ReactNode): ReactNode {
  // Null and undefined both get the default icon. Anything else that is no element, such as a
  // string, is shown unchanged.
  if (!isValidElement<{ className?: string }>(icon))
    return icon ?? <KitIcon type="icon-information-line" className="anticon" />;
  return cloneElement(icon, { className: joinClasses(icon.props.className, 'custom-icon') });
}
