import { isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { ConnectorTimingForm } from '../../device/timing/ConnectorTimingForm';
import { getSameGroupInterfaces } from '../../device/timing/groupTiming';
import { useTimingGroup } from '../../device/timing/useTimingGroup';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The tab with the timing that an output sends. */
export function OutputTimingTab({ record: chosen }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  const { record, others } = useTimingGroup(chosen);
  useDeviceSection(record.sn, DeviceStoreKey.baseInfo);
  useDeviceSection(record.sn, DeviceStoreKey.screenList);
  const bar = findTimingBar(record);
  const isUsed = bar === 'used-interface-disabled-tip';
  return (
    <ConnectorTimingForm
      {...{ record, others }}
      note={isUsed ? formatMessage({ id: bar }) : undefined}
      obstacle={bar}
    />
  );
}

/**
 * Finds why the timing of an output cannot be changed here. The outputs of a screen have theirs from it, and pass it on
 * to all that share their bandwidth.
 */
function findTimingBar(record: DeviceInterface): MessageId | undefined {
  const isUsed = [record, ...getSameGroupInterfaces(record)].some((one) =>
    isInterfaceUsedByScreen(one.sn, one.interfaceId),
  );
  if (isUsed) return 'used-interface-disabled-tip';
  return findDeviceObstacle(record.sn) ?? (record.disabledAttribute ? 'interface-locked' : undefined);
}
