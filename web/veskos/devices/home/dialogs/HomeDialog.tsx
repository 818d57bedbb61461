import { ActionDialog, type ActionDialogProps } from '../../../api/changes/ActionDialog';
import { closeDialog } from './openDialog';

/** The frame of the dialogs that `openDialog` opens. */
export const HomeDialog = (props: Omit<ActionDialogProps, 'onClose'>) => (
  <ActionDialog {...props} onClose={closeDialog} />
);
