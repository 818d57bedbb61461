import { useMemo } from 'react';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { putInterfacePresetThumbTiming, putInterfacePresetTiming } from '../../api/endpoints/interfaceTiming';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { TimingForm } from '../../device/timing/TimingForm';
import type { TimingChoice } from '../../device/timing/timingChoice';
import { TimingSelect } from '../../foundation/enums/timing';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { EdidFileSection } from './EdidFileSection';
import { MacSettingsPanel } from './MacSettingsPanel';

/** The timing that an input asks its source for, by hand or out of a file, and what Mac computers need. */
export function EdidTab({ record }: { record: DeviceInterface }) {
  const { sn, interfaceId, presetTiming: timing, presetThumbTiming: thumbTiming, timingSelect } = record;
  // Its state may bar a change.
  useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const interfaces = useMemo(() => [record], [record]);
  const obstacle = findDeviceObstacle(sn) ?? (record.disabledAttribute ? 'interface-locked' : undefined);
  return (
    <>
      <TimingForm
        name={`${sn} ${interfaceId}`}
        stored={{ timing, thumbTiming, select: timingSelect.select }}
        interfaces={interfaces}
        obstacle={obstacle}
        apply={(choice) => applyInputTiming(record, choice)}
      />
      <EdidFileSection record={record} obstacle={obstacle} />
      <MacSettingsPanel record={record} obstacle={obstacle} />
    </>
  );
}

/** True when the device has taken it. */
async function applyInputTiming({ sn, interfaceId }: DeviceInterface, choice: TimingChoice): Promise<boolean> {
  const { select, thumbTiming } = choice;
  const { hBlank: _, ...presetTiming } = choice.timing;
  const reply =
    select === TimingSelect.presetTiming
      ? await putInterfacePresetTiming([{ interfaceId, presetTiming }], { sn })
      : await putInterfacePresetThumbTiming(
          [{ interfaceId, presetThumbTiming: { ...thumbTiming, timingSelect: select } }],
          { sn },
        );
  if (isSuccess(reply)) toast.success(formatMessage({ id: 'success-msg1' }));
  else tellRefusal(sn, reply);
  return isSuccess(reply);
}
