import { toast } from '../../../kit/toast/toast';
import { readAnswer, sendOnce } from '../../api/changes/confirmChange';
import { describeInDoubt } from '../../api/changes/tellRefusal';
import { postVideoStationKeyImageImport } from '../../api/endpoints/stationRequests';
import { chooseFiles } from '../../api/files/chooseFiles';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage } from '../../foundation/messages/lookup';
import { findFileFlaw, PICTURE_EXTENSIONS, PICTURE_FLAW_TEXTS } from '../../layers/gallery/checkPictures';
import { toPictureFile } from '../../layers/gallery/chooseImport';
import { readImageSize } from '../../layers/gallery/renderPicture';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { renewKeyPictures } from '../keys/keyPictures';
import { rememberConfiguration } from './rememberConfiguration';

/**
 * The longest side of a key's picture in pixels. A key is small, and its picture is loaded for every page that shows
 * it.
 */
const MAX_SIDE = 512;
const MAX_KB = 128;

/**
 * Lets the operator choose a picture for a key, and stores it beside those of the open configuration. `use` gets the path
 * that it has there, and `setBusy` hears how long that takes. Once another configuration is open, nothing comes of it.
 */
export function onImportImage(
  configID: number,
  use: (path: string) => void,
  setBusy: (isBusy: boolean) => void,
): Promise<void> {
  const isStillOpen = rememberConfiguration();
  return chooseFiles(
    { titleId: 'upload-key-img', snList: [], extensions: PICTURE_EXTENSIONS, maxPictureBytes: MAX_KB * 1024 },
    async ([srcPath = '']) => {
      setBusy(true);
      try {
        const obstacle = await findObstacle(srcPath);
        if (obstacle || !isStillOpen()) return obstacle;
        const request = postVideoStationKeyImageImport({ srcPath, configID }, getDeskAddressee());
        const failure = await sendOnce(request);
        // Without an answer the picture may have been replaced all the same.
        renewKeyPictures();
        if (failure) return describeInDoubt(failure) ?? formatMessage({ id: 'import-image-fail' });
        const picture = await readAnswer(request);
        if (!isStillOpen()) return undefined;
        toast.success(formatMessage({ id: 'import-image-success' }));
        if (picture) use(picture);
        return undefined;
      } finally {
        setBusy(false);
      }
    },
  );
}

async function findObstacle(path: string): Promise<string | undefined> {
  const answer = await window.desktopBridge?.handleGalleryImport({ path: [path] });
  const [imported] = answer?.code === ReplyCode.success ? answer.data : [];
  if (!imported) return formatMessage({ id: 'import-file-damaged-tip' });
  const file = toPictureFile(imported);
  const size = await readImageSize(file);
  const flaw = findFileFlaw([{ file, size }]);
  if (flaw !== undefined) return formatMessage({ id: PICTURE_FLAW_TEXTS[flaw] });
  if (Math.max(size.width, size.height) > MAX_SIDE) {
    return formatMessage({ id: 'picture-import-size-tip1' }, { size: MAX_SIDE });
  }
  return file.size > MAX_KB * 1024 ? formatMessage({ id: 'key-picture-too-large' }, { size: MAX_KB }) : undefined;
}
