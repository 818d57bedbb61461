import { hasPart } from '../../../common/isEqual';
import { sendOnce } from '../../api/changes/confirmChange';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getPictureListDetail } from '../../api/endpoints/pictures';
import { ROUTES } from '../../foundation/config/routes';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { PictureType } from '../../foundation/enums/source';
import { TransferStatus } from '../../foundation/enums/tasks';
import { PictureTransferMessage as State } from '../../foundation/enums/timing';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { AlertMessageKey, toLivingMessage, useAlertStore } from '../../foundation/stores/alerts';
import { type GalleryBefore, getGalleryImport, type UploadRecord, updateGalleryImport } from './galleryImportStore';
import { noteGallery, runGalleryTransfer, waitForPicture, waitUntilFree } from './galleryTransfers';
import { buildPictureGeneral, uploadPicture } from './uploadPicture';

/** Sends pictures to a device, one after another: it takes the next one only when it is free again. */
export const importPictures = (sn: string, importType: PictureType, records: readonly UploadRecord[]): Promise<void> =>
  runGalleryTransfer(sn, { importType, actionState: State.Importing, needImportImages: records }, async (signal) => {
    for (const record of records) {
      const end = await importOne(sn, importType, record, signal);
      if (end !== State.ImportSuccess || signal.aborted) return end;
      const { needImportImages = [], uploadedImages = [] } = getGalleryImport(sn) ?? {};
      const uploadedImagesList = [...uploadedImages, record];
      updateGalleryImport(sn, {
        before: undefined,
        needImportImages: needImportImages.filter((waiting) => waiting !== record),
        uploadedImages: uploadedImagesList,
      });
      logger.info('uploadedImagesList', { sn, names: uploadedImagesList.map(({ file }) => file.name) });
    }
    return State.ImportSuccess;
  });

async function importOne(sn: string, type: PictureType, record: UploadRecord, signal: AbortSignal): Promise<State> {
  logger.info('BKG图库导入监听数据触发：', { sn, needImportImages: getGalleryImport(sn)?.needImportImages?.length });
  const isFree = await waitUntilFree(sn, signal);
  logger.info('BKG图库导入判断条件：', { sn, isFree, isCancel: signal.aborted });
  if (!isFree) return State.ImportInterrupt;
  const before = noteGallery(sn);
  let failure: Failure | undefined;
  updateGalleryImport(sn, { before });
  try {
    failure = await sendOnce(uploadPicture(record, type, { sn, signal }));
  } catch (error) {
    if (!signal.aborted) logger.error('图片裁剪编码失败', { sn, reason: String(error) });
    return State.ImportFail;
  }
  if (failure?.code === ReplyCode.cancelled) return State.ImportCancel;
  // Without an answer the device may have the picture all the same, and a second import would make another one.
  if (failure && !failure.isInDoubt) {
    explainRefusal(sn, failure);
    return State.ImportInterrupt;
  }
  const status = await waitForPicture(sn, before.progress, signal);
  const isStored =
    status === undefined ? await holdsNewPicture(sn, type, record, before) : status === TransferStatus.success;
  if (!isStored && failure) explainRefusal(sn, failure);
  return isStored ? State.ImportSuccess : State.ImportInterrupt;
}

/** Asks a device whether it has a new picture, when it has not reported how an import ended. */
async function holdsNewPicture(
  sn: string,
  type: PictureType,
  record: UploadRecord,
  { heldIds }: GalleryBefore,
): Promise<boolean> {
  // When a picture was replaced, nothing tells the old one from the new one.
  if (record.pictureId !== undefined) return false;
  const reply = await getPictureListDetail({ sn });
  if (!isSuccess(reply)) return false;
  const { pictureObj, general } = buildPictureGeneral(record, type);
  return reply.data.list.some((held) => !heldIds.has(held.pictureId) && hasPart(held, { pictureObj, general }));
}

/** Puts a refusal into words. The service names the state of a busy device in square brackets. */
function explainRefusal(sn: string, refusal: Failure): void {
  if (!/device busy.*\[\d+\]/.test(refusal.message)) {
    const isLoading = refusal.code === ReplyCode.galleryLoading;
    const galleryError = isLoading ? formatMessage({ id: 'device-gallery-loading-tip' }) : describeRefusal(refusal);
    updateGalleryImport(sn, { galleryError });
    return;
  }
  const alert = { id: `${sn}-deviceBusy`, msgKey: AlertMessageKey.importInterruptAlert };
  const { updataAlertList, spliceAlertList } = useAlertStore.getState();
  updataAlertList({
    ...alert,
    showPage: [ROUTES.editor],
    data: {
      ...toLivingMessage((format) => format({ id: 'import-interrupt-alert-title' })),
      type: 'error',
      onClose: () => spliceAlertList(alert),
    },
  });
}
