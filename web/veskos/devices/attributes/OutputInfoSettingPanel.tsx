import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { getScreenTypeColorOptions } from '../../device/capabilities/colourFeatures';
import { findScreenOnInterface, isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { connectorColourSection } from '../../device/timing/connectorColour';
import { BoardModelId } from '../../foundation/enums/device';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { connectorHdrSection } from '../../inputs/attributes/inputColour';
import { InputTypeRow } from '../../inputs/attributes/ReceivedSignal';
import { MvrCardSection } from '../../screens/multiviewer/MvrCardSection';
import { St2110OutputBaseInfo } from '../streams/St2110OutputBaseInfo';

/** The outputs of a screen have their colours from it. */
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

/** The colours that an output sends. One of a multiviewer also has the settings of its card. */
export function OutputInfoSettingPanel({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  useDeviceSection(record.sn, DeviceStoreKey.screenList);
  const bar = findScreenBar(record);
  return (
    <>
      {record.modelId === BoardModelId._31045 ? (
        <St2110OutputBaseInfo record={record} />
      ) : (
        <InputTypeRow record={record} />
      )}
      <FoldingSection titleId="device-attribute-outputInfoSetting">
        {bar && <p className="timing-note">{formatMessage({ id: bar })}</p>}
        {SECTIONS.map((section) => (
          <SectionRows key={section.titleId} section={section} things={[record]} />
        ))}
        <SectionRows section={HDR_SECTION} things={[record]} />
      </FoldingSection>
      {record.auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.MVR && <MvrCardSection sn={record.sn} />}
    </>
  );
}
