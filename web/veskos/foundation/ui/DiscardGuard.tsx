import { type ReactNode, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type BlockerFunction, useBlocker } from 'react-router';
import { MessageModal } from '../../../kit/controls/modals';
import { guardWindow } from '../instances/leaveWindow';
import { createAtom } from '../stores/atom';
import { useAtomValue } from '../stores/useAtomValue';
import { useFormatMessage } from './PageLanguage';

/** What the unsaved changes of the page in view are about, where it has any. */
const unsavedEditAtom = createAtom<'project' | 'console' | undefined>('unsaved-edit', undefined);

interface DiscardGuardProps {
  /** Whether the page has changes that would be lost. */
  isEdited: boolean;
  /** The changes are about the console itself, and outlast the project that is open. */
  isOfConsole?: boolean;
  /** The operator gives them up. The owner then drops them. */
  onDiscard?(): void;
  /** Called when the operator stays. The page can then show where the changes are. */
  onKeep?(): void;
}

interface DiscardGuard {
  /** Takes a step that would lose the changes. The operator is asked first if there are any. */
  leave(go: () => void): void;
  /** The dialog with the question. The page draws it wherever it likes. */
  question: ReactNode;
}

/**
 * Asks the operator before unsaved changes are lost. It notices by itself when the operator leaves the page, also by
 * the browser's Back button, or its window. Steps within the page have to go through `leave`. The router supports one
 * guard at a time, so a page has only one.
 */
export function useDiscardGuard({ isEdited, isOfConsole = false, onDiscard, onKeep }: DiscardGuardProps): DiscardGuard {
  const formatMessage = useFormatMessage();
  const isArmed = useRef(isEdited);
  useLayoutEffect(() => {
    isArmed.current = isEdited;
    if (isEdited) unsavedEditAtom.set(isOfConsole ? 'console' : 'project');
    return () => unsavedEditAtom.set(undefined);
  }, [isEdited, isOfConsole]);

  const blocker = useBlocker(
    useCallback<BlockerFunction>(
      ({ currentLocation, nextLocation }) => isArmed.current && currentLocation.pathname !== nextLocation.pathname,
      [],
    ),
  );
  // The step that waits for the operator's answer. A newer step replaces it.
  const [pending, setPending] = useState<{ go(): void }>();
  const go = blocker.proceed ?? pending?.go;

  function leave(next: () => void): void {
    if (!isArmed.current) {
      next();
      return;
    }
    blocker.reset?.();
    setPending({ go: next });
  }

  useEffect(() => guardWindow(leave));

  function answer(mayDiscard: boolean): void {
    setPending(undefined);
    if (!mayDiscard) {
      blocker.reset?.();
      onKeep?.();
      return;
    }
    isArmed.current = false;
    onDiscard?.();
    go?.();
  }

  const question = go && (
    <MessageModal
      isModalVisible
      closable={false}
      showIconType="infoTips"
      tips={formatMessage({ id: 'panel-network-tips' })}
      descColorW="color-w"
      confirmText="common-action-yes"
      cancelText="common-action-no"
      handleOk={() => answer(true)}
      handleCancel={() => answer(false)}
    />
  );
  return { leave, question };
}

/** The page in view holds changes that would not outlast its window. */
export const hasUnsavedEdit = () => unsavedEditAtom.get() !== undefined;

/** Warns in a dialog that leaves the open project of what the page in view would lose with it. */
export function UnsavedEditNote() {
  const formatMessage = useFormatMessage();
  const isLost = useAtomValue(unsavedEditAtom) === 'project';
  return isLost && <p role="alert">{formatMessage({ id: 'frame-unsaved-edit' })}</p>;
}
