import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { ConnectorTimingForm } from '../../device/timing/ConnectorTimingForm';
import { getSameGroupInterfaces } from '../../device/timing/groupTiming';
import { useTimingGroup } from '../../device/timing/useTimingGroup';
import { mayReplacePicture } from '../sources/inputsOnAir';
import { EdidFileSection } from './EdidFileSection';
import { EdidInfoPanel } from './EdidTimingInfo';
import { MacSettingsPanel } from './MacSettingsPanel';

/** The timing that an input asks its source for, by hand or out of a file, and what Mac computers need. */
export function EdidTab({ record: chosen }: { record: DeviceInterface }) {
  const { record, others } = useTimingGroup(chosen);
  const members = getSameGroupInterfaces(record);
  const obstacle = useDeviceObstacle(record.sn) ?? (record.disabledAttribute ? 'interface-locked' : undefined);
  return (
    <>
      <ConnectorTimingForm
        record={record}
        others={others}
        obstacle={obstacle}
        confirm={() => mayReplacePicture('EDID', members.length > 0 ? members : [record])}
      />
      <EdidInfoPanel title="EDID" record={record} />
      <EdidFileSection record={record} obstacle={obstacle} />
      <MacSettingsPanel record={chosen} obstacle={obstacle} />
    </>
  );
}
