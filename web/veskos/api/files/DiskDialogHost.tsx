import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { diskRequestAtom } from './chooseFiles';
import { RemovableDiskBrowser } from './RemovableDiskBrowser';

/** Any part of the page may ask for files, also one that has no view of its own. */
export function DiskDialogHost() {
  const request = useAtomValue(diskRequestAtom);
  return request && <RemovableDiskBrowser request={request} onClose={() => diskRequestAtom.set(undefined)} />;
}
