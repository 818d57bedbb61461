import { AdditionInfoSign, FuncKeyState } from '../../../../web/veskos/foundation/enums/businessSnapshot';
import { ConsoleKeyCode as Key } from '../../../../web/veskos/foundation/enums/desk';
import type { Desk } from '../sections';
import type { KeyLight, KeyMeaning } from './keyMeaning';
import { createObjectFinder, isObjectKey } from './objectsOnKeys';
import { isPageKey, listPanelKeys, type PanelKey, readPanel } from './panel';

/** The codes by which a console knows what a key shows. */
export enum KeyStateCode {
  bound = 2,
  active = 3,
  disabled = 4,
  empty = 5,
  inPreview = 6,
  onAir = 7,
  /** On for some screens only, or a source without a signal. */
  mixed = 8,
  page = 10,
}

/** What a desk reports of one key. */
export interface KeyBizState {
  key: number;
  state: number;
  businessID: string | number;
  page: number;
  text: string;
  /** The type of a source. */
  businessType: number;
}

const CODE_OF_LIGHT: Record<KeyLight, KeyStateCode> = {
  off: KeyStateCode.bound,
  on: KeyStateCode.active,
  mixed: KeyStateCode.mixed,
  preview: KeyStateCode.inPreview,
  programme: KeyStateCode.onAir,
};

export function readKeyStates(desk: Desk): KeyBizState[] {
  const findObject = createObjectFinder(desk);
  return listPanelKeys(desk).map((key) => {
    const blank = { key: key.keyCode, businessID: '', page: key.page, text: '', businessType: 0 };
    if (key.entry?.open === false) return { ...blank, state: KeyStateCode.disabled };
    if (isPageKey(key)) return { ...blank, state: KeyStateCode.page };
    if (!isObjectKey(key)) return { ...blank, ...readFunction(desk, key) };
    const object = findObject(key);
    return {
      ...blank,
      state: toCode(object),
      businessID: object.id ?? '',
      text: object.label ?? '',
      businessType: object.sourceType ?? 0,
    };
  });
}

function toCode({ id, light, notes }: KeyMeaning): KeyStateCode {
  if (id === undefined) return KeyStateCode.empty;
  return notes.includes('no signal') ? KeyStateCode.mixed : CODE_OF_LIGHT[light];
}

function readFunction(desk: Desk, { entry }: PanelKey) {
  if (!entry || (entry.keyMode === Key.unbind && !entry.isMulKey)) return { state: KeyStateCode.empty };
  const { additionInfos = [] } = desk.businessSnapshot;
  const device = additionInfos.find(({ infoSign }) => infoSign === AdditionInfoSign.deviceName);
  return {
    state: CODE_OF_LIGHT[readFunctionLight(desk, entry.keyMode)],
    text: (entry.keyMode === Key.deviceSwitch && device?.content) || '',
  };
}

/** The desk lights its own modes by itself, and all else as the snapshot says. */
export function readFunctionLight(desk: Desk, keyMode: Key | undefined): KeyLight {
  const { deletion, isLocked, isTbarLocked } = readPanel(desk);
  if (keyMode === Key.del) return deletion ? 'on' : 'off';
  if (keyMode === Key.lockpanel) return isLocked ? 'on' : 'off';
  if (keyMode === Key.lockTbar) return isTbarLocked ? 'on' : 'off';
  const state = desk.businessSnapshot.funcs?.find(({ funcId }) => funcId === keyMode)?.state;
  if (state === FuncKeyState.mixed) return 'mixed';
  return state ? 'on' : 'off';
}
