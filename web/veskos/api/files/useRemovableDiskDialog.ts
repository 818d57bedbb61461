import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { keepIfEqual } from '../../../common/isEqual';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { fetchUDiskList } from '../endpoints/logs';
import { createDiskDialog } from '../stores/diskDialog';

/** How often disks are looked for, since the shell does not say when one comes or goes. */
const CHECK_PERIOD_MS = 1000;

/** Gives the removable disks, for as long as the calling component is there. Gives nothing before they are known. */
export function useRemovableDiskDialog() {
  const [dialog] = useState(createDiskDialog);
  const [isChecked, setChecked] = useState(false);
  const { disks } = useStore(dialog.store);

  useEffect(() => {
    let isOver = false;
    let timer: ReturnType<typeof setTimeout>;
    async function check(): Promise<void> {
      if (dialog.store.getState().isOpen) {
        const { code, data } = await fetchUDiskList();
        const { disks: before } = dialog.store.getState();
        // A look that fails tells nothing about the disks, so the last list stays.
        if (!isOver && code === ReplyCode.success) dialog.setDisks(keepIfEqual(before, data));
      } else {
        await dialog.open();
        // The operator may have cancelled while the shell was looking.
        if (isOver) dialog.close();
      }
      if (isOver) return;
      setChecked(true);
      timer = setTimeout(check, CHECK_PERIOD_MS);
    }
    void check();
    return () => {
      isOver = true;
      clearTimeout(timer);
      dialog.close();
    };
  }, [dialog]);

  return isChecked ? disks : undefined;
}
