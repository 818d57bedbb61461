import { useRef, useState } from 'react';
import { toast } from '../../../kit/toast/toast';
import { sendOnce } from '../../api/changes/confirmChange';
import { isDeviceStatusBusy } from '../../api/stores/tasks/busyStates';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { PictureType } from '../../foundation/enums/source';
import { PictureTransferMessage } from '../../foundation/enums/timing';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { logger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { readImageSize } from './renderPicture';
import { uploadPicture } from './uploadPicture';

interface UploadState {
  /** The number of pictures that the operator has chosen. */
  total: number;
  tipId?: MessageId;
  /** Whether nothing more is sent. */
  isComplete: boolean;
  hasFailed: boolean;
}

/**
 * Sends pictures to the device that the page has entered. Each call sends the first of the files, unless one of that
 * name was sent before. The device then reports its progress.
 */
export function usePictureFileUpload(type: PictureType) {
  const [state, setState] = useState<UploadState>({ total: 0, isComplete: false, hasFailed: false });
  const startedNames = useRef(new Set<string>());
  const change = (changed: Partial<UploadState>) => setState((old) => ({ ...old, ...changed }));

  async function upload(files: readonly File[]): Promise<void> {
    const [file] = files;
    const sn = deviceDirectory.getCurrentDevice()?.sn;
    if (!file || !sn || startedNames.current.has(file.name)) return;
    startedNames.current.add(file.name);
    setState((old) => ({ ...old, total: old.total || files.length }));
    if (isDeviceStatusBusy(readDeviceBaseInfo(sn))) {
      // The operator is asked to try again later, so the file counts as not sent.
      startedNames.current.delete(file.name);
      toast.warning(formatMessage({ id: 'device-is-busy' }));
      return;
    }

    const size = await readImageSize(file);
    if (size.width === 0) {
      change({ tipId: files.length > 1 ? 'import-files-damaged-tip' : 'import-file-damaged-tip' });
      return;
    }
    const failure = await sendOnce(uploadPicture({ file, size }, type, { sn, signal: new AbortController().signal }));
    if (!failure) {
      logger.info('图片上传成功，待导入...');
      return;
    }
    const isCancelled = failure.code === ReplyCode.cancelled;
    const { ImportCancel, ImportInterrupt } = PictureTransferMessage;
    change({ tipId: isCancelled ? ImportCancel : ImportInterrupt, isComplete: true, hasFailed: !isCancelled });
  }

  return [upload, state] as const;
}
