// An EDID tells a source which timings an input takes. It can be kept in a file, and given to other inputs.
import { isEqual } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { describeInDoubt } from '../../api/changes/tellRefusal';
import { type ChangeReply, isSuccess } from '../../api/client/serviceReply';
import { getInterfaceEdidFile, putInterfaceEdidFile } from '../../api/endpoints/interfaceFiles';
import { chooseFiles, chooseTarget } from '../../api/files/chooseFiles';
import { readUpload } from '../../api/files/shellUpload';
import { endOperationTrace, startOperationTrace } from '../../api/stores/deviceLookup';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface, getConnectorTypeName } from '../../device/timing/connectorLabel';
import { EdidOwner } from '../../foundation/enums/interface';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { mayReplacePicture } from '../sources/inputsOnAir';
import { isTooLarge, saveDownload, TOO_LARGE, toFileAccess } from './interfaceFileAccess';

export const EDID_EXTENSIONS = ['bin', 'dat'];

const IMPORT_TRACE = 'input-edid-import';

type Input = Pick<DeviceInterface, 'sn' | 'interfaceId' | 'general' | 'type' | 'crops'>;

const buildEdidImportData = async (input: Input) => ({
  ...(await toFileAccess(input)),
  respondsType: EdidOwner.input,
});

/** The proposed name of an exported file, such as "Camera 1_HDMI 2.0". Its extension is added later. */
export const defaultEdidFileName = ({ general, type }: Input) => `${general.name}_${getConnectorTypeName(type)}`;

/** Lets the operator choose a file, and gives the input its EDID. */
export const importEdidWithDialog = (input: Input): Promise<void> =>
  chooseFiles(
    { titleId: 'device-attribute-edid-import', snList: [input.sn], extensions: EDID_EXTENSIONS },
    ([filePath = '']) =>
      importEdid(input, async () => {
        const importData = await buildEdidImportData(input);
        return readUpload(window.desktopBridge?.edidImportByPath({ filePath, importData }));
      }),
  );

/** Takes the first of the files that were dropped or picked in the page. */
export async function importEdidFromFiles(input: Input, [file]: readonly File[]): Promise<void> {
  if (!file) return;
  const { sn, interfaceId } = input;
  const failure = isTooLarge(file)
    ? formatMessage({ id: 'file-size-exceed-1-mb' })
    : await importEdid(input, () => putInterfaceEdidFile({ interfaceIds: [{ interfaceId }], file }, { sn }));
  if (failure) toast.error(failure);
}

/**
 * Tells of success, and gives the reason of a failure, unless the project or device has ended. The input then keeps its
 * timing. The source starts anew with another EDID, so an input on air is asked about: here and no earlier, as it can
 * go on air while a file is chosen.
 */
async function importEdid(input: Input, send: () => Promise<ChangeReply>): Promise<string | undefined> {
  if (!(await mayReplacePicture('device-attribute-edid-import', [input]))) return undefined;
  const { sn, interfaceId } = input;
  // Another console may have changed it while the file was chosen.
  const before = findInterface(sn, interfaceId)?.presetThumbTiming;
  startOperationTrace(IMPORT_TRACE, sn);
  // An EDID with the same timing cannot be told from the old one, and then stays in doubt.
  const failure = await confirmInterface(
    { sn, id: interfaceId },
    send(),
    ({ presetThumbTiming }) => !isEqual(presetThumbTiming, before),
  );
  endOperationTrace(IMPORT_TRACE, sn);
  if (failure?.code === ReplyCode.cancelled) return undefined;
  if (failure?.code === TOO_LARGE) return formatMessage({ id: 'file-size-exceed-1-mb' });
  if (failure) return describeInDoubt(failure) || formatMessage({ id: 'import-fail' });
  toast.success(formatMessage({ id: 'picture-import-success' }));
  return undefined;
}

/** Writes the EDID of an input into a file of the operator's choice. */
export const exportEdidWithDialog = (input: Input): Promise<void> =>
  chooseTarget(
    {
      titleId: 'device-attribute-edid-export',
      snList: [input.sn],
      name: defaultEdidFileName(input),
      extension: 'bin',
      otherExtensions: EDID_EXTENSIONS,
    },
    async (filePath) => {
      const importData = await buildEdidImportData(input);
      const answer = await traceExport(input, () => window.desktopBridge?.edidExportByPath({ filePath, importData }));
      if (answer?.code !== ReplyCode.success) return formatMessage({ id: 'project-export-failed' });
      const fileName = answer.fileName || `${defaultEdidFileName(input)}.bin`;
      toast.success(formatMessage({ id: 'edid-export-success' }, { fileName }));
      return undefined;
    },
  );

/** Saves the file as a download, for a page in an ordinary browser. */
export async function exportEdidToDownload(input: Input): Promise<void> {
  const { sn, interfaceId } = input;
  const reply = await traceExport(input, () =>
    getInterfaceEdidFile({ interfaceId, respondsType: EdidOwner.input }, { sn }),
  );
  // A refusal is a record, and must not be saved as if it were the file.
  if (!reply || !isSuccess(reply) || !(reply.data instanceof Blob)) {
    toast.error(formatMessage({ id: 'project-export-failed' }));
    return;
  }
  saveDownload(reply.data, `${defaultEdidFileName(input)}.bin`);
}

async function traceExport<Answer extends { code?: unknown }>(
  { sn }: Input,
  run: () => Promise<Answer> | undefined,
): Promise<Answer | undefined> {
  logger.info(`[perf][input-edid-export]: ${sn} start`);
  const answer = await run();
  if (answer?.code === ReplyCode.success) logger.info(`[perf][input-edid-export]: ${sn} end`);
  return answer;
}
