import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { getScreenTypeColorOptions } from '../../device/capabilities/colourFeatures';
import { findScreenOnInterface, isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { connectorColourSection } from '../../device/timing/connectorColour';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { GamutChart } from '../../inputs/attributes/GamutChart';
import { connectorHdrSection, getActualGamut } from '../../inputs/attributes/inputColour';

/** Why the colours of an output cannot be changed here: it has them from its screen. */
const findScreenBar = ({ sn, interfaceId }: DeviceInterface) =>
  isInterfaceUsedByScreen(sn, interfaceId) ? 'used-interface-disabled-tip' : undefined;

const SECTIONS = (['colorSpace', 'colorDepth', 'dynamicRange', 'colorGamut'] as const).map((field) =>
  connectorColourSection(field, 'output', {
    findBar: findScreenBar,
    findState({ sn, interfaceId }) {
      const screen = findScreenOnInterface(sn, interfaceId);
      return screen && getScreenTypeColorOptions(field, screen.type, readDeviceXml(sn));
    },
  }),
);

const HDR_SECTION: typeof connectorHdrSection = {
  ...connectorHdrSection,
  fields: connectorHdrSection.fields.map((field) => ({ ...field, findObstacle: (_, record) => findScreenBar(record) })),
};

/** The section with the colours that an output sends. */
export function OutputInfoSettingPanel({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  useDeviceSection(record.sn, DeviceStoreKey.screenList);
  const bar = findScreenBar(record);
  return (
    <FoldingSection titleId="device-attribute-outputInfoSetting">
      {bar && <p className="timing-note">{formatMessage({ id: bar })}</p>}
      {SECTIONS.map((section) => (
        <SectionRows key={section.titleId} section={section} things={[record]} />
      ))}
      <SectionRows section={HDR_SECTION} things={[record]} />
      <GamutChart gamut={getActualGamut(record)} />
    </FoldingSection>
  );
}
