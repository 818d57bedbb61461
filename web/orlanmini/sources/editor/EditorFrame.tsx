/*
 * Draws the group editor in one of two frames: a modal dialog by default, or a panel within the
 * page when `embedded` is set. Both take the same props, wrap the same `children` and carry the
 * same tester ids. Neither keeps state: saving and cancelling go out through `confirm` and
 * `onCancel`, and `isSaving` comes back in to put the confirm button into its loading state. The
 * dialog hands its buttons to `KitModal` as props, while the panel builds them itself.
 */
import type { ReactNode } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { getMacLook, KitModal, ModalPanel } from '../../../kit/controls/modals';
import { useFormatMessage } from '../../messages/lookup';

interface EditorFrameProps {
  title: string;
  /** Whether the editor is a panel of the page, and no dialog. */
  embedded?: boolean;
  className?: string;
  /** The ids by which styles find the frame and its header. */
  nodeId?: string;
  headerId?: string;
  isSaving: boolean;
  /**
   * The panel discards the result, so a `confirm` that returns a promise must deal with its own
   * failure.
   */
  confirm(): unknown;
  onCancel?(): void;
  children: ReactNode;
}

const EDITOR_TESTER_ID = 'create-custom-group-modal';
/**
 * Used when there is no Mac look, or when that look brings no close icon.
 */
const CLOSE_ICON = <KitIcon type="icon-close-line1" />;
const CANCEL = { 'data-tester-id': 'create-custom-group-cancel' };
const CLOSE = { 'data-tester-id': 'create-custom-group-close' };
const OK = { 'data-tester-id': 'create-custom-group-confirm' };

/** The frame of the editor for a group: a title, and the buttons that save or cancel. */
export const EditorFrame = (props: EditorFrameProps) =>
  props.embedded ? <EditorPanel {...props} /> : <EditorDialog {...props} />;

function EditorDialog({ className, nodeId, onCancel, title, headerId, children, isSaving, confirm }: EditorFrameProps) {
  const formatMessage = useFormatMessage();
  const macLook = getMacLook();
  // `open` is constant, so the dialog goes away only when the parent stops rendering it. Neither a
  // click on the mask nor the Escape key closes it, which keeps a stray click or key from
  // discarding what was entered.
  return (
    <KitModal
      open
      centered
      destroyOnHidden
      mask={{ closable: false }}
      keyboard={false}
      width="var(--customGroupModalWidth)"
      wrapClassName="create-custom-group-modal-wrapper"
      className={joinClasses('create-custom-group-modal', macLook?.className, className)}
      data-tester-id={EDITOR_TESTER_ID}
      data-figma-node-id={nodeId}
      title={
        <span data-tester-id="create-custom-group-title" data-figma-node-id={headerId}>
          {title}
        </span>
      }
      closable={{ 'aria-label': formatMessage({ id: 'common-operation-close' }) }}
      closeIcon={<span {...CLOSE}>{macLook?.closeIcon ?? CLOSE_ICON}</span>}
      okText={formatMessage({ id: 'common-action-confirm' })}
      cancelText={formatMessage({ id: 'common-action-cancel' })}
      okButtonProps={{ ...OK, loading: isSaving }}
      cancelButtonProps={CANCEL}
      onOk={confirm}
      onCancel={onCancel}
    >
      {children}
    </KitModal>
  );
}

function EditorPanel({ className, nodeId, onCancel, title, headerId, children, isSaving, confirm }: EditorFrameProps) {
  const formatMessage = useFormatMessage();
  const macLook = getMacLook();
  // Built once and placed in one of two spots below: before the title with the Mac look, after it
  // otherwise. The position in the markup also sets the tab order.
  const closeButton = (
    <button
      type="button"
      className="close"
      {...CLOSE}
      aria-label={formatMessage({ id: 'common-operation-close' })}
      onClick={onCancel}
    >
      {macLook?.closeIcon ?? CLOSE_ICON}
    </button>
  );
  return (
    <ModalPanel
      className={joinClasses('create-custom-group-modal create-custom-group-panel', macLook?.className, className)}
      aria-label={title}
      data-tester-id={EDITOR_TESTER_ID}
      data-figma-node-id={nodeId}
      header={
        <header data-figma-node-id={headerId}>
          {macLook && closeButton}
          <h2 data-tester-id="create-custom-group-title">{title}</h2>
          {!macLook && closeButton}
        </header>
      }
      buttons={
        <>
          <KitButton {...CANCEL} onClick={onCancel}>
            {formatMessage({ id: 'common-action-cancel' })}
          </KitButton>
          <KitButton {...OK} type="primary" loading={isSaving} onClick={() => void confirm()}>
            {formatMessage({ id: 'common-action-confirm' })}
          </KitButton>
        </>
      }
    >
      {children}
    </ModalPanel>
  );
}
