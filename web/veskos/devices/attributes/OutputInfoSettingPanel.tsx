import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { connectorColourSection } from '../../device/timing/connectorColour';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { InputTypeRow } from '../../inputs/attributes/ReceivedSignal';

/** The outputs of a screen have their colours from it. */
const findScreenBar = ({ sn, interfaceId }: DeviceInterface) =>
  isInterfaceUsedByScreen(sn, interfaceId) ? 'used-interface-disabled-tip' : undefined;

const SECTIONS = (['colorSpace', 'colorDepth', 'dynamicRange', 'colorGamut'] as const).map((field) =>
  connectorColourSection(field, 'output', findScreenBar),
);

/** The colours that an output sends. */
export function OutputInfoSettingPanel({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  useDeviceSection(record.sn, DeviceStoreKey.screenList);
  const bar = findScreenBar(record);
  return (
    <div className="attribute-sections">
      <InputTypeRow record={record} />
      <FoldingSection titleId="device-attribute-outputInfoSetting">
        {bar && <p className="timing-note">{formatMessage({ id: bar })}</p>}
        {SECTIONS.map((section) => (
          <SectionRows key={section.titleId} section={section} things={[record]} />
        ))}
      </FoldingSection>
    </div>
  );
}
