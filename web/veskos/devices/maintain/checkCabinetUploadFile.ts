import type { MessageId } from '../../foundation/messages/lookup';
import { MAX_CABINET_FILE_BYTES } from '../../screens/led/cabinetFileLimit';

/** The kinds of file that go to cabinets. Their names are also the ids of their labels. */
export enum CabinetUploadFileType {
  bcpFileType = 'bcpFileType',
  zipFileType = 'zipFileType',
  rcfgxFileType = 'rcfgxFileType',
  brfFileType = 'brfFileType',
}

export interface UploadCheck {
  /** What happens to the file. `hold` lists it without uploading it, and `ignore` leaves it out of the list. */
  outcome: 'upload' | 'hold' | 'ignore';
  flaw?: MessageId;
}

const { bcpFileType, zipFileType, rcfgxFileType, brfFileType } = CabinetUploadFileType;

/** The extensions of each kind of file, without their dots. */
export const CABINET_FILE_ENDINGS: Record<CabinetUploadFileType, readonly string[]> = {
  [bcpFileType]: ['bcp'],
  [zipFileType]: ['zip', 'rar'],
  [rcfgxFileType]: ['rcfgx'],
  [brfFileType]: ['brf', 'vglcx'],
};

/** Checks a chosen file by its name. Archives are held until the operator has confirmed the update. */
export function checkCabinetUploadFile({ name }: { name: string }, kind: CabinetUploadFileType): UploadCheck {
  const isAccepted = CABINET_FILE_ENDINGS[kind].some((ending) => name.toLowerCase().endsWith(`.${ending}`));
  if (kind === zipFileType) {
    return isAccepted ? { outcome: 'hold' } : { outcome: 'ignore', flaw: 'cabinet-upload-file-formatter-error' };
  }
  return { outcome: isAccepted ? 'upload' : 'hold' };
}

/** Finds why a file must not be applied, whatever its kind. The device itself judges what is in it. */
export function findFileFlaw({ size, name }: Pick<File, 'size' | 'name'>, kinds: readonly CabinetUploadFileType[]) {
  const fits = kinds.some((kind) => CABINET_FILE_ENDINGS[kind].some((end) => name.toLowerCase().endsWith(`.${end}`)));
  if (!fits || size === 0) return 'cabinet-upload-file-formatter-error' as const;
  return size > MAX_CABINET_FILE_BYTES ? ('cabinet-upload-file-size-tip' as const) : undefined;
}
