import { SubcardOnlineState } from '../../../web/veskos/foundation/enums/cards';
import { SelfCheckType, SelfTestState } from '../../../web/veskos/foundation/enums/diagnostics';
import type { SelfCheckInfo } from '../../../web/veskos/foundation/types/deviceMaintenance';
import type { DeviceState } from '../state';
import { isPresent } from './lookups';

export const SELF_CHECK_MS = 5000;

const CHECKED_SECTIONS = ['Processor', 'Memory', 'Clock'];

/** The one part of a device that takes no cards. */
const OWN_BOARD = { slotId: 0, online: SubcardOnlineState.online };

/** Checks the cards. One that is not sound fails in everything, and one with a fault of its own only in that. */
export function checkCards(device: DeviceState, checkType = SelfCheckType.selfCheck): SelfCheckInfo {
  const { baseInfo, subcardList, checkFaults = [] } = device;
  const parts = (subcardList.length > 0 ? subcardList : [OWN_BOARD])
    .filter(({ online }) => online !== SubcardOnlineState.pullOut)
    .map((card) => ({
      slotId: card.slotId,
      section: CHECKED_SECTIONS.map((name, type) => {
        const hasFault = checkFaults.some((fault) => fault.slotId === card.slotId && fault.type === type);
        const state = isPresent(card) && !hasFault ? SelfTestState.normal : SelfTestState.abnormal;
        return { type, index: 0, name, state };
      }),
    }));
  return { checkType, modelId: baseInfo.modelId, parts };
}
