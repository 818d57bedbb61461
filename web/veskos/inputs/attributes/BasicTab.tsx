import { useKitMessage } from '../../../kit/config/useKitMessage';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection, SettingSection } from '../../../kit/form/SettingSection';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { putInterfaceResetHdr } from '../../api/endpoints/interfaceTiming';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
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

/** What an input is called, what it receives, and how it reads the colours of that. */
export function BasicTab({ record }: { record: DeviceInterface }) {
  const things = [record];

  return (
    <>
      <InputNameField record={record} />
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

/** Gives an input back all HDR values of the factory, also those that replace what its source states. */
function ResetHdrButton({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  const message = useKitMessage();
  const obstacle = connectorHdrSection.setting.findObstacle(record);

  async function resetHdrValues(): Promise<void> {
    const { sn, interfaceId } = record;
    const reply = await putInterfaceResetHdr([{ interfaceId }], {}, { sn });
    if (!isSuccess(reply)) tellRefusal(sn, reply);
  }

  return (
    <IconButton
      icon="icon-icon_zhongzhi"
      size="small"
      label={formatMessage({ id: 'colour-reset-hdr' })}
      title={obstacle && message(obstacle)}
      disabled={obstacle !== undefined}
      onClick={() => void resetHdrValues()}
    />
  );
}
