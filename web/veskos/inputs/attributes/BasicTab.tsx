import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection, SettingSection } from '../../../kit/form/SettingSection';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { putInterfaceResetHdr } from '../../api/endpoints/interfaceTiming';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { GamutChart } from './GamutChart';
import { InputNameField } from './InputNameField';
import { getActualGamut, hdrOverridesSection, inputColourSections, inputHdrSection } from './inputColour';
import { inputThreeDSection } from './inputThreeD';
import { InputTypeRow, ReceivedSignal } from './ReceivedSignal';

/** What an input is called, what it receives, and how it reads the colours of that. */
export function BasicTab({ record }: { record: DeviceInterface }) {
  const things = [record];

  async function resetHdrValues(): Promise<void> {
    const { sn, interfaceId } = record;
    const reply = await putInterfaceResetHdr([{ interfaceId }], {}, { sn });
    if (!isSuccess(reply)) tellRefusal(sn, reply);
  }

  return (
    <>
      <InputNameField record={record} />
      <InputTypeRow record={record} />
      <ReceivedSignal record={record} />
      <FoldingSection titleId="device-attribute-color">
        {inputColourSections.map((section) => (
          <SectionRows key={section.titleId} section={section} things={things} />
        ))}
        <SectionRows section={inputHdrSection} things={things} />
        <GamutChart gamut={getActualGamut(record)} />
      </FoldingSection>
      {record.hdrOverrides && (
        <SettingSection section={hdrOverridesSection} things={things} onReset={() => void resetHdrValues()} />
      )}
      {record.threeD && <SettingSection section={inputThreeDSection} things={things} />}
    </>
  );
}
