import { deviceManager } from '../../device/core/DeviceManager';
import { mergeReported } from '../../device/reports/mergeReported';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { MosaicOutput } from '../../foundation/types/screen';
import { stopAll } from '../../foundation/utils/stopAll';
import { changeScreenShares } from './changeScreenShares';
import { rereadScreens } from './loadScreens';

/**
 * Has screens read again when an output has got a new name or its card has come or gone, since no screen report tells
 * that. Gives the function that ends it.
 */
export function followOutputs(): () => void {
  const missingSlots = new Map<string, string>();
  function rereadIfCardMoved(sn: string, cards: readonly SubcardRecord[] = []): void {
    const slots = cards.flatMap(({ slotId, online }) => (online === SubcardOnlineState.pullOut ? slotId : [])).join();
    if (slots === (missingSlots.get(sn) ?? '')) return;
    missingSlots.set(sn, slots);
    void rereadScreens(sn);
  }
  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.interfaceList, renameOutputs),
    deviceManager.watchSection(DeviceStoreKey.subcardList, rereadIfCardMoved),
  );
}

function renameOutputs(sn: string, interfaces: readonly InterfaceRecord[] = []): void {
  const nameOf = (output: MosaicOutput) =>
    interfaces.find(({ interfaceId }) => interfaceId === output.interfaceId)?.general?.name ?? output.name;
  const isOld = (output: MosaicOutput) => output.name !== nameOf(output);
  if (!readDeviceScreenList(sn).some(({ mosaic }) => mosaic.outputs.some(isOld))) return;
  changeScreenShares(sn, (share) => {
    const outputs = share.mosaic.outputs.map((output) => ({ ...output, name: nameOf(output) }));
    return mergeReported(share, { mosaic: { outputs } });
  });
}
