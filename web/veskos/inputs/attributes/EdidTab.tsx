import { useMemo } from 'react';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { putInterfacePresetThumbTiming, putInterfacePresetTiming } from '../../api/endpoints/interfaceTiming';
import { getGroupMainConnector } from '../../device/connectors/interfaceGroups';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { nameConnector } from '../../device/timing/connectorLabel';
import { getSameGroupInterfaces } from '../../device/timing/groupTiming';
import { TimingForm } from '../../device/timing/TimingForm';
import type { TimingChoice } from '../../device/timing/timingChoice';
import { TimingSelect } from '../../foundation/enums/timing';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DeviceRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EdidFileSection } from './EdidFileSection';
import { EdidInfoPanel } from './EdidTimingInfo';
import { MacSettingsPanel } from './MacSettingsPanel';

/** The timing that an input asks its source for, by hand or out of a file, and what Mac computers need. */
export function EdidTab({ record: chosen }: { record: DeviceInterface }) {
  const { record, others } = useTimingGroup(chosen);
  const { sn, interfaceId, presetTiming: timing, presetThumbTiming: thumbTiming, timingSelect } = record;
  const formatText = useFormatMessage();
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
        note={others && formatText({ id: 'edid-shared-timing' }, { names: others })}
        obstacle={obstacle}
        apply={(choice) => applyInputTiming(record, choice)}
      />
      <EdidInfoPanel title="EDID" record={record} />
      <EdidFileSection record={record} obstacle={obstacle} />
      <MacSettingsPanel record={chosen} obstacle={obstacle} />
    </>
  );
}

/** The connector through which the timing is set, and the names of all that get it too. */
function useTimingGroup(chosen: DeviceInterface) {
  const { sn } = chosen;
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const groups = useDeviceSection(sn, DeviceStoreKey.interfaceGroupList);
  const subcards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  return useMemo(() => {
    const device = { mode: readDeviceBaseInfo(sn)?.mode, subcards: [...(subcards ?? [])] } as DeviceRecord;
    const { interfaceId } = getGroupMainConnector(chosen, description, groups, device);
    const main = interfaces?.find((one) => one.interfaceId === interfaceId);
    const record = main && interfaceId !== chosen.interfaceId ? { ...main, sn } : chosen;
    const others = getSameGroupInterfaces(record).filter((one) => one.interfaceId !== chosen.interfaceId);
    return { record, others: others.map((one) => nameConnector(sn, one.interfaceId)).join(', ') };
  }, [chosen, sn, interfaces, groups, subcards, description]);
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
