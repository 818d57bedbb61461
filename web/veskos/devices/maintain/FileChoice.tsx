import { useRef } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { chooseFiles, isHardwareConsole } from '../../api/files/chooseFiles';
import type { MessageId } from '../../foundation/messages/lookup';
import { FileInput } from '../../foundation/ui/FileInput';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { MAX_CABINET_FILE_BYTES, MAX_CABINET_FILE_MB } from '../../screens/led/cabinetFileLimit';
import {
  CABINET_FILE_ENDINGS,
  type CabinetUploadFileType,
  checkCabinetUploadFile,
  findFileFlaw,
} from './checkCabinetUploadFile';
import { readDiskCabinetFile } from './readDiskCabinetFile';

interface FileChoiceProps {
  kinds: readonly CabinetUploadFileType[];
  hintId: MessageId;
  file: File | undefined;
  onChoose(file: File | undefined): void;
}

/** The field that takes a file for cabinets, or says why it cannot be used. */
export function FileChoice({ kinds, hintId, file, onChoose }: FileChoiceProps) {
  const formatMessage = useFormatMessage();
  const input = useRef<HTMLInputElement>(null);
  const flaw = file && findChoiceFlaw(file, kinds);
  const endings = kinds.flatMap((kind) => CABINET_FILE_ENDINGS[kind]);

  const chooseOnDisk = () =>
    chooseFiles({ titleId: 'maintain-choose-file', snList: [], extensions: endings }, async ([path = '']) => {
      const found = await readDiskCabinetFile(path, MAX_CABINET_FILE_BYTES);
      if (!found) return formatMessage({ id: 'file-disk-unreadable' });
      if (typeof found === 'number') {
        return formatMessage({ id: 'cabinet-upload-file-size-tip' }, { size: MAX_CABINET_FILE_MB });
      }
      onChoose(found);
      return undefined;
    });

  return (
    <div className="file-choice">
      <FileInput ref={input} extensions={endings} onChoose={([chosen]) => onChoose(chosen)} />
      <KitButton data-command="choose" onClick={() => (isHardwareConsole() ? chooseOnDisk() : input.current?.click())}>
        {formatMessage({ id: 'maintain-choose-file' })}
      </KitButton>
      <span className="ellipsis">{file?.name}</span>
      <p className={flaw ? 'flaw' : 'quiet'} role={flaw && 'alert'}>
        {formatMessage({ id: flaw ?? hintId }, { size: MAX_CABINET_FILE_MB })}
      </p>
    </div>
  );
}

export function findChoiceFlaw(file: File, kinds: readonly CabinetUploadFileType[]): MessageId | undefined {
  const checks = kinds.map((kind) => checkCabinetUploadFile(file, kind));
  return (
    findFileFlaw(file, kinds) ?? (checks.every(({ outcome }) => outcome === 'ignore') ? checks[0]?.flaw : undefined)
  );
}
