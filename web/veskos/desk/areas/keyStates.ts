// The look of keys by the states that the service reports of them.
import { ConfigType } from '../../foundation/enums/deskConfig';
import { KeyLight, KeyStateCode } from '../../foundation/enums/deskKeys';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceType } from '../../foundation/enums/source';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import type { KeyConfig } from '../../foundation/types/deskConfig';
import type { KeyBizState, KeyButton } from '../../foundation/types/deskKeys';
import { isPageKeyMode, isSwitchKeyMode, keyDefinitionTable } from '../keys/definitions';
import { parseKeyStyles } from '../keys/keyStyles';

interface KeyStatePresentation {
  state: KeyLight;
  childrenState?: KeyLight;
  disabled?: boolean;
  nlsId?: MessageId;
  text?: string;
  /** The sign beside the name of the object. */
  icon?: string;
}

const BOUND: KeyStatePresentation = { state: KeyLight.lit };

/** The look for each state. A lit key also has a sign for its light, so that none of these is told by colour alone. */
const KEY_STATE_PRESENTATIONS: Readonly<Partial<Record<KeyStateCode, KeyStatePresentation>>> = {
  [KeyStateCode.bound]: BOUND,
  [KeyStateCode.active]: { state: KeyLight.active },
  [KeyStateCode.disabled]: { state: KeyLight.dark, disabled: true },
  [KeyStateCode.empty]: { state: KeyLight.dark },
  [KeyStateCode.inPreview]: { state: KeyLight.preview },
  [KeyStateCode.onAir]: { state: KeyLight.programme },
  [KeyStateCode.mixed]: { state: KeyLight.warning },
  [KeyStateCode.page]: { state: KeyLight.lit, nlsId: 'common-keyboard-page' },
  [KeyStateCode.cueIdle]: BOUND,
  [KeyStateCode.cuePlaying]: { state: KeyLight.active, icon: 'icon-zanting' },
  [KeyStateCode.cuePaused]: { state: KeyLight.lit, icon: 'icon-tingzhi' },
  [KeyStateCode.cueSelected]: { state: KeyLight.active },
  [KeyStateCode.cueFault]: { state: KeyLight.warning },
};

/** Gives the look for a state. A code that this console does not know yet is that of a key in use. */
export const presentKeyState = (code: KeyStateCode): KeyStatePresentation => KEY_STATE_PRESENTATIONS[code] ?? BOUND;

export type KeyStateLabel = Required<Pick<KeyButton, 'text' | 'icon' | 'isMixText' | 'title'>>;

/** Gives the words on a key. Those that turn a page or change what an area shows keep the sign of their function. */
export function keyStateLabel(
  state: KeyBizState,
  { keyMode, title = '' }: Pick<KeyButton, 'keyMode' | 'title'>,
  formatMessage: FormatMessage,
): KeyStateLabel {
  const { nlsId, text = '', icon = '' } = presentKeyState(state.state);
  const told = nlsId ? formatMessage({ id: nlsId }, { pageInde: (state.page ?? 0) + 1 }) : text;
  const definition = keyMode === undefined ? undefined : keyDefinitionTable.get(keyMode);
  if (isPageKeyMode(keyMode) || isSwitchKeyMode(keyMode)) {
    const own = isPageKeyMode(keyMode) ? labelPage(state.page, formatMessage) : state.text;
    const name = definition?.title ? formatMessage({ id: definition.title }) : '';
    return { text: told || own || name, icon: icon || definition?.icon || '', isMixText: true, title };
  }
  const name = nlsId ? told : (state.text ?? '');
  return { text: name, icon, isMixText: Boolean(icon && name), title };
}

export const labelPage = (page = 0, formatMessage: FormatMessage): string =>
  formatMessage({ id: 'common-keyboard-page' }, { pageInde: page + 1 });

export interface KeyStateInput {
  keyBtn: KeyButton;
  /** The state that was reported. Without one, only the look of the key is renewed. */
  bizState: KeyBizState | undefined;
  keyListItem: KeyConfig | undefined;
  formatMessage: FormatMessage;
  configType: ConfigType;
  resourceDir: string | undefined;
  areaType: CommandCategory | undefined;
}

/** Shows a reported state on a key of objects. */
export function applyKeyState({ keyBtn, keyListItem, resourceDir, ...input }: KeyStateInput): void {
  const { bizState, formatMessage, areaType } = input;
  keyBtn.styles = parseKeyStyles(keyListItem?.keyStyles, resourceDir);
  keyBtn.title = keyBtn.styles.title;
  if (!bizState) return;

  const { text, icon, isMixText } = keyStateLabel(bizState, keyBtn, formatMessage);
  Object.assign(keyBtn, { text, icon, isMixText });
  applyKeyLight(keyBtn, bizState, input.configType);
  if (keyListItem?.open === false) switchOff(keyBtn);
  const isLink = areaType === CommandCategory.input && bizState.businessType === LayerSourceType.IPCSplice;
  keyBtn.linkInfo = isLink ? { isLink } : undefined;
}

export function applyKeyLight(keyBtn: KeyButton, bizState: KeyBizState, configType: ConfigType): void {
  const { state, childrenState, disabled } = presentKeyState(bizState.state);
  keyBtn.state = state || (configType === ConfigType.useConfig ? KeyLight.dark : KeyLight.normal);
  keyBtn.businessID = bizState.businessID;
  keyBtn.pageIndex = bizState.page;
  Object.assign(keyBtn, { childrenState, disabled });
}

/** Shows a key whose function the configuration has switched off. */
export const switchOff = (keyBtn: KeyButton): void =>
  void Object.assign(keyBtn, { text: '', icon: '', state: KeyLight.dark });
