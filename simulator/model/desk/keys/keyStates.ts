/*
 * Turns the state of a desk into the list of what each key of its panel shows. For every key the
 * checks run in a fixed order: disabled, page, companion, function, cue, and last the object that
 * lies there. The first that fits decides. Lights of function keys come from the panel's own modes
 * or from the business snapshot.
 */
import { AdditionInfoSign, FuncKeyState } from '../../../../web/veskos/foundation/enums/businessSnapshot';
import { ConsoleKeyCode as Key } from '../../../../web/veskos/foundation/enums/desk';
import { KeyStateCode } from '../../../../web/veskos/foundation/enums/deskKeys';
import type { KeyBizState } from '../../../../web/veskos/foundation/types/deskKeys';
import type { Desk } from '../sections';
import type { CueOnKey } from './cueKeys';
import type { KeyLight, KeyMeaning } from './keyMeaning';
import { createObjectFinder, isObjectKey } from './objectsOnKeys';
import { isCompanionKey, isDelLit, isPageKey, listPanelKeys, type PanelKey, readPanel } from './panel';

/**
 * Off still means that something lies on the key, so it becomes bound and not empty. As a Record
 * it must name every KeyLight, or it does not compile.
 */
const CODE_OF_LIGHT: Record<KeyLight, KeyStateCode> = {
  off: KeyStateCode.bound,
  on: KeyStateCode.active,
  mixed: KeyStateCode.mixed,
  preview: KeyStateCode.inPreview,
  programme: KeyStateCode.onAir,
};

export function readKeyStates(desk: Desk, cues: ReadonlyMap<number, CueOnKey> = new Map()): KeyBizState[] {
  const findObject = createObjectFinder(desk);
  return listPanelKeys(desk).map((key) => {
    const blank = { key: key.keyCode, businessID: '', page: key.page, text: '', businessType: 0 };
    // Only an explicit false disables a key. One without an entry, or whose entry does not say,
    // goes on to the checks below.
    if (key.entry?.open === false) return { ...blank, state: KeyStateCode.disabled };
    if (isPageKey(key)) return { ...blank, state: KeyStateCode.page };
    if (isCompanionKey(key)) return { ...blank, state: KeyStateCode.bound };
    if (!isObjectKey(key)) return { ...blank, ...readFunction(desk, key) };
    // Cues are looked up before the object, which is how they hide it. Only the key code counts,
    // not the page.
    const cue = cues.get(key.keyCode);
    if (cue) return { ...blank, ...cue };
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
  // Tests for undefined and not for a falsy value, so an object with the id 0 still counts as
  // present.
  if (id === undefined) return KeyStateCode.empty;
  // A missing signal outweighs the light, even on a lit key. The text must match the note that
  // listSourceKeys writes.
  return notes.includes('no signal') ? KeyStateCode.mixed : CODE_OF_LIGHT[light];
}

/** What a function key shows. Two of these tell whose sources the others show, and which kind of them. */
function readFunction(desk: Desk, { entry }: PanelKey) {
  if (!entry || (entry.keyMode === Key.unbind && !entry.isMulKey)) return { state: KeyStateCode.empty };
  const { additionInfos = [] } = desk.businessSnapshot;
  // A sign that the snapshot lacks reads as an empty text.
  const read = (sign: AdditionInfoSign) => additionInfos.find(({ infoSign }) => infoSign === sign)?.content ?? '';
  return {
    state: CODE_OF_LIGHT[readFunctionLight(desk, entry.keyMode)],
    ...(entry.keyMode === Key.deviceSwitch && { text: read(AdditionInfoSign.deviceName) }),
    ...(entry.keyMode === Key.inputSwitch && { businessID: read(AdditionInfoSign.signalType) }),
  };
}

/** How a function key is lit: for the desk's own modes by the desk, and for all else as the snapshot says. */
export function readFunctionLight(desk: Desk, keyMode: Key | undefined): KeyLight {
  const panel = readPanel(desk);
  const { armedFor, isLocked, isTbarLocked, isCompanionOn } = panel;
  if (keyMode === Key.del) return isDelLit(panel) ? 'on' : 'off';
  if (keyMode === Key.sourceBackup) return armedFor === 'backup' ? 'on' : 'off';
  if (keyMode === Key.lockpanel) return isLocked ? 'on' : 'off';
  if (keyMode === Key.lockTbar) return isTbarLocked ? 'on' : 'off';
  if (keyMode === Key.companionPlugin) return isCompanionOn ? 'on' : 'off';
  const state = desk.businessSnapshot.funcs?.find(({ funcId }) => funcId === keyMode)?.state;
  // Must come before the last line, which would show any other truthy state as on. A function that
  // the snapshot does not list is off.
  if (state === FuncKeyState.mixed) return 'mixed';
  return state ? 'on' : 'off';
}
