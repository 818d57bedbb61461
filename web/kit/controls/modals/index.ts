export { ConfirmModalContent, type ConfirmModalContentProps } from './ConfirmModalContent';
export { type ConfirmModalApi, ConfirmModalHost, useConfirmModal } from './ConfirmModalHost';
export { KitActionDialog, type KitActionDialogProps } from './KitActionDialog';
export { KitConfirm } from './KitConfirm';
export { KitModal, type KitModalProps } from './KitModal';
export { MessageModal, type MessageModalProps } from './MessageModal';
export { ModalPanel, type ModalPanelProps } from './ModalPanel';
export { type ModalApi, openPromiseModal, type PromiseModalOptions } from './openPromiseModal';
export type { TipKind } from './TipIcon';
