import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { UiContextArea } from '../../foundation/enums/desk';
import { DeviceAttributeTab, InterfaceCategory } from '../../foundation/enums/interface';
import { StreamTab } from '../../inputs/streams/StreamTab';
import type { ConnectorTab } from '../attributes/ConnectorTabs';
import { St2110SettingsPanel } from '../streams/St2110SettingsPanel';
import { OutputBasicTab } from './OutputBasicTab';
import { OutputEffectTab } from './OutputEffectTab';
import { OutputTimingTab } from './OutputTimingTab';

const { deviceAttr, outputInterface } = UiContextArea;

const isOfStream = ({ streamInfo }: DeviceInterface) => streamInfo !== undefined;

/**
 * Whether an output has a tab for its timing. A stream has its timing among its own settings, a multiviewer has that of
 * its card, and an LED sender that of its wall.
 */
const hasTiming = (record: DeviceInterface) =>
  !isOfStream(record) &&
  [InterfaceCategory.Output, InterfaceCategory.AUX].includes(record.auxiliaryInfo.connectorInfo.interfaceType);

/** The tabs with the settings of an output. */
export const OUTPUT_TABS: readonly ConnectorTab[] = [
  {
    tab: DeviceAttributeTab.base,
    Content: OutputBasicTab,
    places: [deviceAttr, outputInterface, UiContextArea.outputAttrBase],
  },
  {
    tab: DeviceAttributeTab.sequential,
    Content: OutputTimingTab,
    isOffered: hasTiming,
    places: [deviceAttr, outputInterface, UiContextArea.outputAttrEDID],
  },
  {
    tab: DeviceAttributeTab.effect,
    Content: OutputEffectTab,
    places: [deviceAttr, outputInterface, UiContextArea.outputAttrEffect],
    isOffered: ({ imageQuality, testPattern }) => Boolean(imageQuality ?? testPattern),
  },
  { tab: DeviceAttributeTab.video, Content: StreamTab, isOffered: isOfStream, places: [deviceAttr, outputInterface] },
  {
    tab: DeviceAttributeTab.fiber,
    Content: St2110SettingsPanel,
    isOffered: isOfStream,
    places: [deviceAttr, outputInterface],
  },
];
