import type { ComponentType } from 'react';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { UiContextArea } from '../../foundation/enums/desk';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import { AdvancedTab } from '../../inputs/attributes/AdvancedTab';
import { BasicTab } from '../../inputs/attributes/BasicTab';
import { EdidTab } from '../../inputs/attributes/EdidTab';
import { EffectTab } from '../../inputs/attributes/EffectTab';
import { KeyingTab } from '../../inputs/attributes/KeyingTab';

interface InputTab {
  tab: DeviceAttributeTab;
  Content: ComponentType<{ record: DeviceInterface }>;
  /** Where the operator is, for the knobs and faders that are bound to the tab's fields. */
  places: readonly UiContextArea[];
}

const { deviceAttr, inputInterface } = UiContextArea;

/** The settings of an input. */
export const INPUT_TABS = [
  {
    tab: DeviceAttributeTab.base,
    Content: BasicTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrBase],
  },
  {
    tab: DeviceAttributeTab.EDID,
    Content: EdidTab,
    places: [deviceAttr, inputInterface, UiContextArea.inputAttrEDID],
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
] as const satisfies readonly InputTab[];
