import { toast } from '../../../kit/toast/toast';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { failedMosaicsAtom } from '../mosaic/failedMosaics';
import { useScreenStore } from '../stores/screenStore';

/**
 * Begins a visit to the screen page. Gives the function that ends it, and then tells of the layouts that the devices
 * have not taken.
 */
export function beginPageVisit(): () => void {
  failedMosaicsAtom.set([]);
  return () => {
    const unsent = Object.keys(useScreenStore.getState().mosaicDrafts);
    const failed = failedMosaicsAtom.get().filter((guid) => !unsent.includes(guid));
    const lines = [...describe('screen-page-left-failed', failed), ...describe('screen-page-left-unsent', unsent)];
    if (lines.length > 0) toast.warning(lines.join(' '));
  };
}

function describe(id: MessageId, guids: readonly string[]): string[] {
  const names = useScreenStore.getState().allScreen.flatMap(({ guid, name }) => (guids.includes(guid) ? name : []));
  return names.length > 0 ? [formatMessage({ id }, { names: names.join(', ') })] : [];
}
