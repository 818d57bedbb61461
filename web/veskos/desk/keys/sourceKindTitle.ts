import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { KeyArea } from '../../foundation/types/deskKeys';

const NAMED_TABS = [Tab.Screen, Tab.Gallery, Tab.Bkg, Tab.LogoPicture] as const;

/** Gives the text on the key that changes the kind of sources. */
export const sourceKindTitle = (tab: Tab | undefined, formatMessage: FormatMessage): string =>
  formatMessage({ id: NAMED_TABS.find((named) => named === tab) ?? Tab.InputSource }).toUpperCase();

/** Copies areas, with the tab named on the keys that change the kind of sources. */
export const labelInputSwitchKeys = (
  areas: readonly KeyArea[],
  tab: Tab | undefined,
  formatMessage: FormatMessage,
): KeyArea[] =>
  areas.map((area) => ({
    ...area,
    children: area.children.map((key) =>
      key.keyMode === ConsoleKeyCode.inputSwitch ? { ...key, text: sourceKindTitle(tab, formatMessage) } : key,
    ),
  }));
