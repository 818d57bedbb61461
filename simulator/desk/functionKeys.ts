/*
 * Builds the list of function keys that a page shows for one desk, from a fixed table. A table
 * entry names either a hardware key, from which its light and default command are looked up, or a
 * command of its own. The caller's hasKey test drops entries first, and the rest become DeskKeys
 * in table order.
 */
import { FuncCommandCode, LayerCommandCode } from '../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode as Key } from '../../web/veskos/foundation/enums/desk';
import { getDefaultActions } from '../model/desk/keys/defaultKeyFuncs';
import { listNotes } from '../model/desk/keys/keyMeaning';
import { readFunctionLight } from '../model/desk/keys/keyStates';
import type { Desk } from '../model/desk/sections';
import type { DeskKey } from './deskKey';

/**
 * In the table below an entry has either key or command, not both. Without a key, hasKey is asked
 * about undefined, so the caller's test also decides whether the entries with their own command
 * appear.
 */
interface FunctionKey {
  label: string;
  /** The key of the hardware that this stands for. Its light can be named in a snapshot. */
  key?: Key;
  /** The command of a key that only a custom layout has. */
  command?: LayerCommandCode;
}

/** The function keys in rows of four, as they lie on the page. */
const FUNCTION_KEYS: FunctionKey[] = [
  { label: 'FULL', key: Key.layerFullScreen },
  { label: 'FULL OUTPUT', command: LayerCommandCode.layerFullOutput },
  { label: 'COPY', key: Key.layerCopy },
  { label: 'MIRROR', key: Key.layerMirror },
  { label: 'TOP', key: Key.layerUp },
  { label: 'STEP UP', command: LayerCommandCode.layerUp },
  { label: 'STEP DOWN', command: LayerCommandCode.layerDown },
  { label: 'BOTTOM', key: Key.layerDown },
  { label: 'DEVICE', key: Key.deviceSwitch },
  { label: 'SOURCE TYPE', key: Key.inputSwitch },
  { label: 'DEL', key: Key.del },
  { label: 'SAVE', key: Key.save },
  { label: 'LOAD TO PGM', key: Key.loadToPgm },
  { label: 'PGM EDIT', key: Key.pgmEdit },
  { label: 'MATCH PGM', key: Key.matchPGM },
  { label: 'BACKUP', key: Key.sourceBackup },
  { label: 'TIME -', key: Key.layerEffectTimeMinus },
  { label: 'TIME +', key: Key.layerEffectTimeAdd },
  { label: 'SWAP', key: Key.swap },
  { label: 'FREEZE', key: Key.frz },
  { label: 'BLACK', key: Key.ftb },
  { label: 'CUT', key: Key.cut },
  { label: 'TAKE', key: Key.take },
  { label: 'CAMERA UP', key: Key.up },
  { label: 'TIMECODE', key: Key.startTimeCode },
  { label: 'MVR', key: Key.mvr },
  { label: 'COMPANION', key: Key.companionPlugin },
  { label: 'LOCK PANEL', key: Key.lockpanel },
];

/** The function keys that this desk has. */
export function listFunctionKeys(desk: Desk, hasKey: (key: Key | undefined) => boolean = () => true): DeskKey[] {
  // Positions are counted after the filter, so they depend on hasKey: if FULL is dropped, FULL
  // OUTPUT moves from position 2 to 1.
  return FUNCTION_KEYS.filter(({ key }) => hasKey(key)).map(({ label, key, command }, place) => {
    const light = readFunctionLight(desk, key);
    // An entry's own command wins over the first default action of its key. Of these keys, DEL
    // alone gets a hold command.
    return {
      position: place + 1,
      label,
      light,
      notes: listNotes({ mixed: light === 'mixed' }),
      command: command ?? (key && getDefaultActions(key)[0]?.command),
      holdCommand: key === Key.del ? FuncCommandCode.switchMutiDel : undefined,
    };
  });
}
