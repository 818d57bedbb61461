import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { GamutChart } from '../../inputs/attributes/GamutChart';
import { getActualGamut } from '../../inputs/attributes/inputColour';
import { ResetHdrButton } from '../../inputs/attributes/ResetHdrButton';
import { findScreenBar, outputColourSections, outputHdrSection } from './outputColours';

/** The section with the colours that an output sends. */
export function OutputInfoSettingPanel({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  useDeviceSection(record.sn, DeviceStoreKey.screenList);
  const bar = findScreenBar(record);
  return (
    <FoldingSection titleId="device-attribute-outputInfoSetting" tools={<ResetHdrButton record={record} bar={bar} />}>
      {bar && <p className="timing-note">{formatMessage({ id: bar })}</p>}
      {outputColourSections.map((section) => (
        <SectionRows key={section.titleId} section={section} things={[record]} />
      ))}
      <SectionRows section={outputHdrSection} things={[record]} />
      <GamutChart gamut={getActualGamut(record)} />
    </FoldingSection>
  );
}
