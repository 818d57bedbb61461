import type { ComponentType } from 'react';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { UiContextArea } from '../../foundation/enums/desk';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import { AdvancedTab } from '../../inputs/attributes/AdvancedTab';
import { BasicTab } from '../../inputs/attributes/BasicTab';
import { EdidTab } from '../../inputs/attributes/EdidTab';
import { EffectTab } from '../../inputs/attributes/EffectTab';
import { KeyingTab } from '../../inputs/attributes/KeyingTab';
import { StreamTab } from '../../inputs/streams/StreamTab';

interface InputTab {
  tab: DeviceAttributeTab;
  Content: ComponentType<{ record: DeviceInterface }>;
  /** Where the operator is, for the knobs and faders that are bound to the tab's fields. */
  places: readonly UiContextArea[];
  /** Without it every input has the tab. */
  isOffered?(record: DeviceInterface): boolean;
}

const { deviceAttr, inputInterface } = UiContextArea;

const isOfStream = ({ streamInfo }: DeviceInterface) => streamInfo !== undefined;

/** The settings of an input. */
export const INPUT_TABS: readonly InputTab[] = [
  {
    tab: DeviceAttributeTab.base,
    Content: BasicTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrBase],
  },
  {
    tab: DeviceAttributeTab.EDID,
    Content: EdidTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrEDID],
    // The sender of a stream asks nobody for a timing.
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
];
