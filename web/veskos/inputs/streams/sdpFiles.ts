// An SDP file describes a stream: its addresses, its timing and its colours. Whoever sends the stream writes it.
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { type ChangeReply, isSuccess } from '../../api/client/serviceReply';
import { getInterfaceSdpFile, putInterfaceSdpFile } from '../../api/endpoints/interfaceFiles';
import { deleteSdpFile } from '../../api/endpoints/interfaceStreams';
import { chooseFiles, chooseTarget, isHardwareConsole } from '../../api/files/chooseFiles';
import { readUpload } from '../../api/files/shellUpload';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { isTooLarge, saveDownload, TOO_LARGE, toFileAccess } from '../attributes/interfaceFileAccess';
import { mayReplacePicture } from '../sources/inputsOnAir';

export const SDP_EXTENSION = 'sdp';

export enum SdpUploadState {
  success = 'success',
  uploadFail = 'uploadFail',
  parseFail = 'parseFail',
  tooLarge = 'tooLarge',
  inDoubt = 'inDoubt',
}

export const SDP_UPLOAD_TEXTS: Readonly<Record<SdpUploadState, MessageId>> = {
  [SdpUploadState.success]: 'device-video-upload-file-success',
  [SdpUploadState.uploadFail]: 'device-video-upload-file-fail',
  [SdpUploadState.parseFail]: 'device-video-upload-file-parse-fail',
  [SdpUploadState.tooLarge]: 'st2110-sdp-load-range',
  [SdpUploadState.inDoubt]: 'change-in-doubt',
};

type Input = Pick<DeviceInterface, 'sn' | 'interfaceId' | 'general' | 'crops'>;

const { success, uploadFail, parseFail, tooLarge, inDoubt } = SdpUploadState;

const hasFile =
  (name: string) =>
  ({ fileInfo }: Pick<DeviceInterface, 'fileInfo'>) =>
    (fileInfo?.fileName ?? '') === name;

/**
 * Says what has come of an upload, or nothing when the input keeps its stream or the project has ended. The file opens
 * another stream, so an input on air is asked about: here and no earlier, as it can go on air while a file is chosen. A
 * device that cannot read a file calls it a bad parameter.
 */
async function upload(
  input: Input,
  name: string,
  send: () => Promise<ChangeReply>,
): Promise<SdpUploadState | undefined> {
  if (!(await mayReplacePicture('device-video-SDP-upload', [input]))) return undefined;
  const { sn, interfaceId } = input;
  // A corrected file often has the name of the old one, and then the name does not tell whether it was taken.
  const isNew = !readDeviceInterfaceList(sn).some((one) => one.interfaceId === interfaceId && hasFile(name)(one));
  const failure = await confirmInterface({ sn, id: interfaceId }, send(), (one) => isNew && hasFile(name)(one));
  if (!failure) return success;
  if (failure.code === ReplyCode.cancelled) return undefined;
  if (failure.isInDoubt) return inDoubt;
  if (failure.code === TOO_LARGE) return tooLarge;
  return failure.code === ReplyCode.badParameter ? parseFail : uploadFail;
}

/** Gives an input the stream of a file that was picked in the page. */
export const uploadSdpFile = async (input: Input, file: File): Promise<SdpUploadState | undefined> =>
  isTooLarge(file)
    ? tooLarge
    : upload(input, file.name, () =>
        putInterfaceSdpFile({ interfaceIds: [{ interfaceId: input.interfaceId }], file }, { sn: input.sn }),
      );

/** Lets the operator choose a file, and gives an input its stream. */
export const uploadSdpWithDialog = (input: Input, onEnd: (state: SdpUploadState) => void): Promise<void> =>
  chooseFiles(
    { titleId: 'device-video-SDP-upload', snList: [input.sn], extensions: [SDP_EXTENSION] },
    async ([filePath = '']) => {
      const state = await upload(input, filePath.split(/[\\/]/).at(-1) ?? '', async () => {
        const importData = await toFileAccess(input);
        return readUpload(window.desktopBridge?.edidImportByPath({ filePath, importData, sdpImport: true }));
      });
      if (!state) return undefined;
      onEnd(state);
      // The dialog for removable disks stays open on a failure, so that another file can be chosen, and covers the page.
      return state !== success && isHardwareConsole() ? formatMessage({ id: SDP_UPLOAD_TEXTS[state] }) : undefined;
    },
  );

/** The input keeps its stream. */
export async function removeSdpFile({ sn, interfaceId }: Input): Promise<void> {
  const request = deleteSdpFile([{ interfaceId }], { sn });
  const failure = await confirmInterface({ sn, id: interfaceId }, request, hasFile(''));
  if (failure) tellRefusal(sn, failure);
}

/** Writes the stream of a connector into a file, from which another device can receive it. */
export async function exportSdpFile(input: Input): Promise<void> {
  const { sn, interfaceId, general } = input;
  const name = `${general.name}_${Date.now()}`;
  if (window.desktopBridge) {
    return chooseTarget({ titleId: 'sdp-export', snList: [sn], name, extension: SDP_EXTENSION }, async (filePath) => {
      const importData = await toFileAccess(input);
      const answer = await window.desktopBridge?.sdpExportByPath({ filePath, importData });
      if (answer?.code !== ReplyCode.success) return formatMessage({ id: 'project-export-failed' });
      toast.success(formatMessage({ id: 'sdp-export-success' }, { fileName: answer.fileName }));
      return undefined;
    });
  }
  const reply = await getInterfaceSdpFile({ interfaceId }, { sn });
  // A refusal is a record, and must not be saved as if it were the file.
  if (isSuccess(reply) && reply.data instanceof Blob) return saveDownload(reply.data, `${name}.${SDP_EXTENSION}`);
  toast.error(formatMessage({ id: 'project-export-failed' }));
}
