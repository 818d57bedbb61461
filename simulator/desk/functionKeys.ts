import { FuncKeyState } from '../../web/veskos/foundation/enums/businessSnapshot';
import { ConsoleKeyCode as Key } from '../../web/veskos/foundation/enums/desk';
import { KEY_COMMANDS } from '../model/desk/defaultLayouts';
import type { Desk } from '../model/desk/sections';
import { type DeskKey, listNotes } from './deskKey';

/** In rows of four, as they lie on the page. */
const FUNCTION_KEYS: [Key, label: string][] = [
  [Key.layerFullScreen, 'FULL'],
  [Key.layerUp, 'TOP'],
  [Key.layerDown, 'BOTTOM'],
  [Key.layerCopy, 'COPY'],
  [Key.layerMirror, 'MIRROR'],
  [Key.deviceSwitch, 'DEVICE'],
  [Key.inputSwitch, 'SOURCE TYPE'],
  [Key.del, 'DEL'],
  [Key.save, 'SAVE'],
  [Key.loadToPgm, 'LOAD TO PGM'],
  [Key.pgmEdit, 'PGM EDIT'],
  [Key.matchPGM, 'MATCH PGM'],
  [Key.layerEffectTimeMinus, 'TIME -'],
  [Key.layerEffectTimeAdd, 'TIME +'],
  [Key.swap, 'SWAP'],
  [Key.sourceBackup, 'BACKUP'],
  [Key.frz, 'FREEZE'],
  [Key.ftb, 'BLACK'],
  [Key.cut, 'CUT'],
  [Key.take, 'TAKE'],
];

/** DEL is the one key that the desk lights by itself. */
export function listFunctionKeys({ funcs = [] }: Desk['businessSnapshot'], isDeleting: boolean): DeskKey[] {
  return FUNCTION_KEYS.map(([key, label], place) => {
    const state = key === Key.del ? Number(isDeleting) : funcs.find(({ funcId }) => funcId === key)?.state;
    const mixed = state === FuncKeyState.mixed;
    return {
      position: place + 1,
      label,
      light: mixed ? 'mixed' : state ? 'on' : 'off',
      notes: listNotes({ mixed }),
      command: KEY_COMMANDS.find(([keyMode]) => keyMode === key)?.[1],
    };
  });
}
