import { useEffect } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { cutCapacityDialogAtom } from '../../layers/attributes/cutFill';

/**
 * Says why cut and fill was not switched on. A redo switches it on as well, whatever tab of the attributes is open, so
 * this stands on the operating page itself.
 */
export function CutCapacityDialog() {
  const formatMessage = useFormatMessage();
  const isOpen = useAtomValue(cutCapacityDialogAtom);
  const close = () => cutCapacityDialogAtom.set(false);
  useEffect(() => close, []);
  if (!isOpen) return null;
  return (
    <ActionDialog titleId="layer-attr-cutfill" act={() => undefined} onClose={close}>
      <p>{formatMessage({ id: 'layer-cut-fill-resource-msg' })}</p>
    </ActionDialog>
  );
}
