import type { Setting } from '../../../kit/form/setting';
import { getSentOutputId } from '../../device/connectors/getSentOutputId';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import type { MessageId } from '../../foundation/messages/lookup';
import { isSeen } from '../air/isScreenOnAir';
import { findScreenOfOutput } from '../model/findScreenOfOutput';
import { useScreenStore } from '../stores/screenStore';
import { askBeforeRelock } from './mayInterrupt';

/** Gives the names of the screens on these outputs that the audience sees. */
function listSeenNames(outputs: readonly DeviceInterface[]): string[] {
  const { allScreen } = useScreenStore.getState();
  const screens = outputs.map((output) => findScreenOfOutput(allScreen, output.sn, getSentOutputId(output)));
  return [...new Set(screens)].flatMap((screen) => (screen && isSeen(screen) ? screen.name : []));
}

/** Has a setting for the signal of outputs ask before a change that the audience would notice. */
export const askForSignal = <Value>(
  setting: Setting<DeviceInterface, Value>,
  titleId: MessageId,
): Setting<DeviceInterface, Value> => ({
  ...setting,
  set: async (outputs, change) =>
    (await askBeforeRelock(listSeenNames(outputs), titleId)) && setting.set(outputs, change),
});
