import { chooseFolder } from '../../api/files/chooseFiles';
import { formatMessage } from '../../foundation/messages/lookup';
import { plugInModel } from '../stores/plugInModel';
import { FROM_VESKO_TO_PLUG_IPC_MESSAGE } from '../windows/windowMessengers';

const EXTENSION = 'companionconfig';

interface Download {
  tag: 'download';
  fileName: string;
  tempPath: string;
}

/**
 * Offers to store the buttons that the companion's page hands out. On a hardware console the shell keeps them, and the
 * operator says where on a removable disk they go. On a computer the shell asks for a place by itself. Gives the
 * function that ends it.
 */
export const offerExportedButtons = (): (() => void) =>
  window.desktopBridge?.msg(FROM_VESKO_TO_PLUG_IPC_MESSAGE, (message) => {
    if ((message as Partial<Download>).tag === 'download') void placeButtons(message as Download);
  }) ?? (() => {});

async function placeButtons({ fileName, tempPath }: Download): Promise<void> {
  const { setTempPath, setPlugInExportFileName } = plugInModel.getState();
  const plugInExportFileName = `${fileName}.${EXTENSION}`;
  setTempPath(tempPath);
  setPlugInExportFileName(plugInExportFileName);
  await chooseFolder(
    { titleId: 'companion-export', snList: [], names: [fileName], extension: EXTENSION },
    async (destPath) => {
      const request = { srcPath: tempPath, destPath, plugInExportFileName };
      const failure = await window.desktopBridge?.copyFileToUDisk(request).then(
        () => undefined,
        (error: Error) => error,
      );
      return failure && formatMessage({ id: 'companion-export-failed' });
    },
  );
}
