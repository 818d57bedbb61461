import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { overdueDevicesAtom } from '../../layers/actions/editsUnderWay';
import { openNote } from './actionNotes';

/** Says in the switching block which devices owe the answer to a layer edit. Gives the function that ends it. */
export function followOverdueEdits(): () => void {
  const notes = new Map<string, ReturnType<typeof openNote>>();
  return overdueDevicesAtom.subscribe((snList) => {
    for (const [sn, { end }] of notes) {
      if (snList.includes(sn)) continue;
      end();
      notes.delete(sn);
    }
    for (const sn of snList) {
      if (notes.has(sn)) continue;
      const own = openNote('edit', readDeviceBaseInfo(sn)?.deviceName ?? sn);
      own.note('waiting');
      notes.set(sn, own);
    }
  });
}
