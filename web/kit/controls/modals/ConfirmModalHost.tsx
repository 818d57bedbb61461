/*
 * Lets a view open confirm dialogs by a call. `useConfirmModal` gives the api together with the
 * host element, and the host, once mounted, fills the ref that the api calls through. Each call
 * shows a `ConfirmModalContent`, whose buttons close the dialog through `resolve`.
 */
import { Modal, type ModalFuncProps } from 'antd';
import { type ReactElement, type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import { joinClasses } from '../joinClasses';
import { ConfirmModalContent, type ConfirmModalContentProps } from './ConfirmModalContent';
import { DIALOG_MANNERS } from './dialogManners';
import { getMacLook } from './macLook';

export interface ConfirmModalApi {
  open(content: Omit<ConfirmModalContentProps, 'resolve'>, options?: ModalFuncProps): void;
}

/** Opens dialogs from a view. The page draws `holder` once; until that is mounted, `open` does nothing. */
export function useConfirmModal(): [api: ConfirmModalApi, holder: ReactElement] {
  const controller = useRef<ConfirmModalApi>(null);
  // The empty dependency list keeps the api and the element the same at every render, so the api
  // can stand in the dependencies of effects.
  return useMemo(
    () => [
      { open: (content, options) => controller.current?.open(content, options) },
      <ConfirmModalHost key="confirm-modal-host" controller={controller} />,
    ],
    [],
  );
}

export function ConfirmModalHost({ controller }: { controller: Ref<ConfirmModalApi> }) {
  const [modal, holder] = Modal.useModal();
  useImperativeHandle(
    controller,
    () => ({
      // `options` may replace the defaults before it, but its `wrapClassName` is joined to the
      // fixed classes, since `afterClose` finds the dialog by `modal-content-delete`.
      open(content, options = {}) {
        // Read before the dialog opens and takes the focus.
        const opener = document.activeElement;
        const dialog = modal.confirm({
          ...DIALOG_MANNERS,
          icon: null,
          mask: false,
          closable: false,
          content: <ConfirmModalContent {...content} resolve={() => dialog.destroy()} />,
          onCancel: () => void content.handleCancel?.(),
          // The focus goes back to the element that had it. Without a mask the framework would leave it nowhere.
          afterClose() {
            const { activeElement: now, body } = document;
            // A focus that has meanwhile moved to another element of the page is left there.
            const isLost = now === body || now?.closest('.modal-content-delete');
            if (isLost && opener instanceof HTMLElement) opener.focus({ preventScroll: true });
          },
          ...options,
          ...(options.closable && getMacLook()),
          wrapClassName: joinClasses('modal-content-delete modal-component', options.wrapClassName),
        });
      },
    }),
    [modal],
  );
  return holder;
}
