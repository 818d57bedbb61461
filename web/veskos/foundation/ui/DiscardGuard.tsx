import { type ReactNode, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type BlockerFunction, useBlocker } from 'react-router';
import { MessageModal } from '../../../kit/controls/modals';
import { guardWindow } from '../instances/leaveWindow';
import { useFormatMessage } from './PageLanguage';

interface DiscardGuardProps {
  /** The page holds changes that would be lost. */
  isEdited: boolean;
  /** The operator gives them up. The owner then drops them. */
  onDiscard?(): void;
  /** The operator stays. The owner can then show where the changes are. */
  onKeep?(): void;
}

interface DiscardGuard {
  /** Does at once what would lose the changes, or else once the operator has agreed. */
  leave(go: () => void): void;
  /** For the owner to draw, wherever it likes. */
  question: ReactNode;
}

/**
 * Asks before changes that are not applied get lost. It sees by itself when the operator leaves the page or its window,
 * also by the browser's Back, and is told by `leave` of steps within the page. The router heeds one guard at a time, so a page has one.
 */
export function useDiscardGuard({ isEdited, onDiscard, onKeep }: DiscardGuardProps): DiscardGuard {
  const formatMessage = useFormatMessage();
  const isArmed = useRef(isEdited);
  useLayoutEffect(() => {
    isArmed.current = isEdited;
  }, [isEdited]);

  const blocker = useBlocker(
    useCallback<BlockerFunction>(
      ({ currentLocation, nextLocation }) => isArmed.current && currentLocation.pathname !== nextLocation.pathname,
      [],
    ),
  );
  // There is one pending step: a newer one takes the place of the one that the question was about.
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
