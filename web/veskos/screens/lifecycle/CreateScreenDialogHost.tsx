import { useEffect } from 'react';
import { toast } from '../../../kit/toast/toast';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { formatMessage } from '../../foundation/messages/lookup';
import { useScreenStore } from '../stores/screenStore';
import { ScreenCreateDialog } from './ScreenCreateDialog';
import { closeScreenDialog } from './saveScreen';

export function CreateScreenDialogHost() {
  const kind = useScreenStore(({ createScreenType }) => createScreenType);
  const initialInfo = useScreenStore(({ currentEditScreen }) => currentEditScreen);
  const isGone = useScreenStore(
    ({ allScreen }) => Boolean(initialInfo?.id) && !findScreenByGuid(initialInfo?.id, allScreen),
  );

  useEffect(() => closeScreenDialog, []);
  useEffect(() => {
    if (!isGone) return;
    toast.warning(formatMessage({ id: 'screen-dialog-gone' }, { name: initialInfo?.screenName ?? '' }));
    closeScreenDialog();
  }, [isGone, initialInfo]);

  return kind && initialInfo && <ScreenCreateDialog kind={kind} initialInfo={initialInfo} />;
}
