import { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { ConfigType, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton, KeyStateMap } from '../../foundation/types/deskKeys';
import { applyKeyState } from '../areas/keyStates';
import { renderCustomKey } from '../areas/renderKeys';
import { TAB_OF_SOURCE_AREA } from '../constants';
import { findKeyConfig, isControlKey } from '../keys/paging';
import { labelInputSwitchKeys } from '../keys/sourceKindTitle';

interface States {
  keysState: KeyStateMap;
  config: Pick<CustomConfig, 'areaList' | 'resourceDir'> | undefined;
  configType: ConfigType;
  consoleType: ConsoleType | undefined;
  /** The kind of sources that the keys show, unless the service has told another. */
  tab: LayerSourceTabLabel;
  formatMessage: FormatMessage;
}

/**
 * Makes a copy of the keyboard with what the service reports of its keys. The last key of an area tells the area's
 * page.
 */
export function showKeyStates(keyboard: readonly KeyArea[], states: States): KeyArea[] {
  const { keysState, formatMessage } = states;
  const shown = keyboard.map((area) => {
    const copy = { ...area, children: area.children.map((key) => ({ ...key })) };
    for (const key of copy.children) {
      const bizState = keysState[key.key];
      if (bizState) {
        key.pageIndex = bizState.page ?? 0;
        copy.currentIndex = key.pageIndex;
      }
      // Only keys with a reported state change here. The bars and the words on page keys come from the configuration
      // alone.
      if (bizState || !isControlKey(key)) restyle(key, states);
    }
    return copy;
  });
  return labelInputSwitchKeys(shown, findReportedTab(shown, keysState) ?? states.tab, formatMessage);
}

function restyle(keyBtn: KeyButton, { keysState, config, configType, consoleType, formatMessage }: States): void {
  const keyListItem = findKeyConfig(keyBtn, config);
  const { areaType = CommandCategory.printing, areaFixId } = keyBtn;
  const common = { keyBtn, keyListItem, formatMessage, configType, resourceDir: config?.resourceDir };
  const bizState = keysState[keyBtn.key];
  if (areaType !== CommandCategory.custom) applyKeyState({ ...common, bizState, areaType });
  else renderCustomKey({ ...common, bizState, area: { areaType, areaFixId }, consoleType });
}

/** Finds the kind of sources that the desk shows. It names it by the type of the area that they would have. */
function findReportedTab(keyboard: readonly KeyArea[], keysState: KeyStateMap): LayerSourceTabLabel | undefined {
  const key = keyboard.flatMap(({ children }) => children).find((one) => one.keyMode === ConsoleKeyCode.inputSwitch);
  const reported = Number(key && keysState[key.key]?.businessID);
  return TAB_OF_SOURCE_AREA[reported as CommandCategory];
}
