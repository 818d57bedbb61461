/*
 * Keeps one setting state per card of a device, found by slot and model together, so a state
 * recorded for one model is not taken for that of another model in the same slot.
 */
import { SubcardSettingStatus } from '../../../web/veskos/foundation/enums/cards';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { SubcardSettingState } from '../../../web/veskos/foundation/types/device';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import type { Subcard } from './sections';

type Address = Pick<SubcardSettingState, 'slotId' | 'modelId'>;

const isOf =
  ({ slotId, modelId }: Address) =>
  (state: Address) =>
    state.slotId === slotId && state.modelId === modelId;

/** Whether a card is still taking on a setting. One that has never been set is idle. */
export const readCardState = ({ cardStates = [] }: DeviceState, { slotId, modelId }: Subcard): SubcardSettingState =>
  cardStates.find(isOf({ slotId, modelId })) ?? { slotId, modelId, status: SubcardSettingStatus.idle };

export function reportCardStates({ report }: Step, device: DeviceState, states: SubcardSettingState[]): void {
  // Older entries for the same cards must go before the merge, since the lookup takes the first
  // match and would otherwise return the outdated one.
  const others = (device.cardStates ?? []).filter((old) => !states.some(isOf(old)));
  device.cardStates = [...others, ...states];
  report(device, DeviceReportTag.subcardStatusTag, states);
}
