import type { ModalFuncProps } from 'antd';
import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses';

export interface PromiseModalOptions<Value> extends Omit<ModalFuncProps, 'content'> {
  /** Draws the inside of the dialog, with the buttons that settle it. */
  content: (resolve: (value: Value) => void, reject: (reason?: unknown) => void) => ReactNode;
  /** Whether a rejection becomes a result without a value. */
  ignoreError?: boolean;
}

/** What opens dialogs: `Modal` itself, or what `Modal.useModal()` gives. */
export interface ModalApi {
  info(config: ModalFuncProps): { destroy(how?: { triggerCancel: boolean }): void };
}

const CANCEL_DELAY_MS = 100;

/** Opens a dialog and settles with its answer. Closing it without one rejects with the error "modal cancel". */
export function openPromiseModal<Value>(
  options: PromiseModalOptions<Value>,
  modal: ModalApi,
): Promise<Value | undefined> {
  const { content, ignoreError, className, ...dialogOptions } = options;
  const answer = new Promise<Value>((resolve, reject) => {
    const closeAnd =
      <Result>(settle: (result: Result) => void) =>
      (result: Result) => {
        settle(result);
        dialog.destroy({ triggerCancel: true });
      };
    const dialog = modal.info({
      title: '',
      icon: null,
      // The dialog has no OK button of its own, which would close it without an answer.
      footer: null,
      content: content(closeAnd(resolve), closeAnd(reject)),
      className: joinClasses(className, 'modal-open'),
      centered: true,
      onCancel() {
        setTimeout(reject, CANCEL_DELAY_MS, Object.assign(new Error('modal cancel'), { stack: 'modal cancel' }));
      },
      ...dialogOptions,
    });
  });
  return ignoreError ? answer.catch(() => undefined) : answer;
}
