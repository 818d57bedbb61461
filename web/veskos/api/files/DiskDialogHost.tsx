import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { diskRequestAtom } from './chooseFiles';
import { RemovableDiskBrowser } from './RemovableDiskBrowser';

/** Draws the dialog for files on a removable disk, which any part of the page may open, even one without a view. */
export function DiskDialogHost() {
  const request = useAtomValue(diskRequestAtom);
  return request && <RemovableDiskBrowser request={request} onClose={() => diskRequestAtom.set(undefined)} />;
}
