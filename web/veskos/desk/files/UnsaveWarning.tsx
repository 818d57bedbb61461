import { useEffect } from 'react';
import { useBlocker } from 'react-router';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../kit/controls/modals';
import { isLeverChecked, refuseDuringCheck } from '../../device/levers/leverCheck';
import { guardWindow } from '../../foundation/instances/leaveWindow';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSavingAtom } from '../editor/saveConfiguration';
import { isDeskWindow } from '../keyboard/switchSources';
import { CustomConfigStore } from '../stores/customConfigStore';
import { keepPresence } from '../windows/windowPresence';
import {
  hasEdits,
  hasUnsavedChanges,
  leaveEditor,
  leaveWithoutSaving,
  leaveWithSaving,
  stayInEditor,
} from './unsavedChanges';

/** Asks before changes of the open configuration get lost, also when the page or its window is left. */
export function UnsaveWarning() {
  const formatMessage = useFormatMessage();
  const isShown = useStore(CustomConfigStore, ({ showUnsaveWarningModal }) => showUnsaveWarningModal);
  const isSaving = useAtomValue(isSavingAtom);
  const isEdited = useStore(CustomConfigStore, hasEdits);
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      currentLocation.pathname !== nextLocation.pathname && (hasUnsavedChanges() || isLeverChecked()),
  );
  const { state, proceed, reset } = blocker;
  useEffect(() => {
    if (state !== 'blocked') return;
    if (refuseDuringCheck()) reset();
    else leaveEditor(proceed);
  }, [state, proceed, reset]);
  useEffect(() => guardWindow(leaveEditor), []);
  // The window tells the console that changes are unsaved. When the console quits it ends this window, and first warns
  // of what gets lost.
  useEffect(() => (isEdited && isDeskWindow() ? keepPresence('unsaved-layout') : undefined), [isEdited]);
  useEffect(() => {
    // The desktop can close or reload the window without its own button, so the browser asks too.
    const hold = (event: BeforeUnloadEvent) => hasUnsavedChanges() && event.preventDefault();
    window.addEventListener('beforeunload', hold);
    return () => window.removeEventListener('beforeunload', hold);
  }, []);

  function stay(): void {
    stayInEditor();
    reset?.();
  }
  return (
    <KitModal
      open={isShown}
      centered
      className="unsave-warning"
      title={formatMessage({ id: 'common-header-tips' })}
      onCancel={stay}
      footer={
        <>
          <KitButton onClick={stay}>{formatMessage({ id: 'common-action-cancel' })}</KitButton>
          <KitButton data-answer="discard" disabled={isSaving} onClick={leaveWithoutSaving}>
            {formatMessage({ id: 'common-action-not-save' })}
          </KitButton>
          <KitButton data-answer="save" type="primary" loading={isSaving} onClick={() => void leaveWithSaving()}>
            {formatMessage({ id: 'common-action-save' })}
          </KitButton>
        </>
      }
    >
      <p>{formatMessage({ id: 'unsave-warning' })}</p>
    </KitModal>
  );
}
