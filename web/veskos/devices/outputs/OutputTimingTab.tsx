import { isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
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
  useDeviceSection(record.sn, DeviceStoreKey.screenList);
  const deviceObstacle = useDeviceObstacle(record.sn);
  const obstacle = deviceObstacle ?? (record.disabledAttribute ? 'interface-locked' : undefined);
  const bar = findTimingBar(record);
  return (
    <ConnectorTimingForm
      record={record}
      others={others}
      note={bar && formatMessage({ id: bar })}
      obstacle={bar ?? obstacle}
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
  return isUsed ? 'used-interface-disabled-tip' : undefined;
}
