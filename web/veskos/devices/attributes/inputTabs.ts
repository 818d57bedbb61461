import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { UiContextArea } from '../../foundation/enums/desk';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import { AdvancedTab } from '../../inputs/attributes/AdvancedTab';
import { BasicTab } from '../../inputs/attributes/BasicTab';
import { EdidTab } from '../../inputs/attributes/EdidTab';
import { EffectTab } from '../../inputs/attributes/EffectTab';
import { KeyingTab } from '../../inputs/attributes/KeyingTab';
import { StreamTab } from '../../inputs/streams/StreamTab';
import { St2110SettingsPanel } from '../streams/St2110SettingsPanel';
import type { ConnectorTab } from './ConnectorTabs';

const { deviceAttr, inputInterface } = UiContextArea;

const isOfStream = ({ streamInfo }: DeviceInterface) => streamInfo !== undefined;

/** The tabs with the settings of an input. */
export const INPUT_TABS: readonly ConnectorTab[] = [
  {
    tab: DeviceAttributeTab.base,
    Content: BasicTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrBase],
  },
  {
    tab: DeviceAttributeTab.EDID,
    Content: EdidTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrEDID],
    // A stream has no such tab, since its sender asks nobody for a timing.
    isOffered: (record) => !isOfStream(record),
  },
  {
    tab: DeviceAttributeTab.effect,
    Content: EffectTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrEffect],
  },
  {
    tab: DeviceAttributeTab.cutout,
    Content: KeyingTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrCutout],
  },
  {
    tab: DeviceAttributeTab.advanced,
    Content: AdvancedTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrAdvanced],
  },
  {
    tab: DeviceAttributeTab.video,
    Content: StreamTab,
    places: [deviceAttr, inputInterface],
    isOffered: isOfStream,
  },
  {
    tab: DeviceAttributeTab.fiber,
    Content: St2110SettingsPanel,
    places: [deviceAttr, inputInterface],
    isOffered: isOfStream,
  },
];
