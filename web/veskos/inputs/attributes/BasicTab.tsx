import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection, SettingSection } from '../../../kit/form/SettingSection';
import { isLinked } from '../../device/connectors/inputGroups';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { CapacityField } from './CapacityField';
import { GamutChart } from './GamutChart';
import { InputNameField } from './InputNameField';
import {
  connectorHdrSection,
  getActualGamut,
  hdrOverridesSection,
  inputColourSections,
  resetHdrOverrides,
} from './inputColour';
import { inputThreeDSection } from './inputThreeD';
import { InputTypeRow, ReceivedSignal } from './ReceivedSignal';
import { ResetHdrButton } from './ResetHdrButton';

/** What an input is called, what it receives, and how it reads the colours of that. */
export function BasicTab({ record }: { record: DeviceInterface }) {
  const things = [record];

  return (
    <>
      {/* A shared input has its name from the device into which it is plugged. */}
      <InputNameField record={record} isReadOnly={isLinked(record)} />
      <InputTypeRow record={record} />
      <CapacityField record={record} />
      <ReceivedSignal record={record} />
      <FoldingSection titleId="device-attribute-color" tools={<ResetHdrButton record={record} />}>
        {inputColourSections.map((section) => (
          <SectionRows key={section.titleId} section={section} things={things} />
        ))}
        <SectionRows section={connectorHdrSection} things={things} />
        <GamutChart gamut={getActualGamut(record)} />
      </FoldingSection>
      {record.hdrOverrides && (
        <SettingSection section={hdrOverridesSection} things={things} onReset={() => void resetHdrOverrides(record)} />
      )}
      {record.threeD && <SettingSection section={inputThreeDSection} things={things} />}
    </>
  );
}
