/*
 * Shows the state of a device's picture transfer and lets the operator cancel or dismiss it. The
 * transfer is read from the import store by device and drawn in the gallery whose kind it has.
 * Closing the panel of a running transfer first asks in a dialog; an ended one is closed at once,
 * both by the same call.
 */
import { useEffect, useState } from 'react';
import { ProgressPanel } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { PictureType } from '../../../foundation/enums/source';
import { PictureTransferMessage as State } from '../../../foundation/enums/timing';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useGalleryImportStore } from '../../../layers/gallery/galleryImportStore';
import { cancelGalleryTransfer, isTransferRunning } from '../../../layers/gallery/galleryTransfers';

/**
 * Holds the states in which there is something to cancel. In any other state no question is drawn,
 * even if one was asked for.
 */
const CANCEL_QUESTIONS: Partial<Record<State, { titleId: MessageId; textId: MessageId }>> = {
  [State.Importing]: { titleId: 'import-txt', textId: 'picture-is-cancel-import' },
  [State.Exporting]: { titleId: 'export-txt', textId: 'picture-is-cancel-export' },
  [State.SavePicture]: { titleId: 'capture', textId: 'gallery-cancel-capture' },
};

/** How far an import, export or capture is, and how it has ended. A running one is cancelled only after a question. */
export function GalleryTransferProgress({ sn, kind }: { sn: string; kind: PictureType }) {
  const formatMessage = useFormatMessage();
  const transfer = useGalleryImportStore(({ galleryImportList }) => galleryImportList[sn]);
  const [isAsking, setAsking] = useState(false);
  const isRunning = isTransferRunning(transfer);
  // A transfer may end while the question is open. Without this reset, the next one on the device
  // would begin with the question already showing.
  useEffect(() => {
    if (!isRunning) setAsking(false);
  }, [isRunning]);
  // A device without a transfer also ends here, since undefined equals no kind.
  if (transfer?.importType !== kind) return null;

  const { actionState, percent, needImportImages, galleryError } = transfer;
  const isImport = needImportImages.length > 0;
  // Pictures still in the list after an import has ended are those that failed: with 3 left, the
  // message gets num 3. While it runs they are merely waiting, so nothing is said.
  const missing = !isRunning && isImport ? { num: needImportImages.length } : undefined;
  const close = () => cancelGalleryTransfer(sn);
  const question = CANCEL_QUESTIONS[actionState];
  return (
    <>
      <ProgressPanel
        data-tester-id="gallery-transfer"
        tipTxt={formatMessage({ id: actionState })}
        percent={percent}
        failText={missing && formatMessage({ id: 'picture-import-fial-msg' }, missing)}
        errorMessage={galleryError}
        isHideCloseBtn={percent === 100}
        onCancel={() => (isRunning ? setAsking(true) : close())}
      />
      {isAsking && isRunning && question && (
        <ActionDialog
          titleId={question.titleId}
          okId="common-action-yes"
          cancelId="common-action-no"
          act={async () => close() as undefined}
          onClose={() => setAsking(false)}
        >
          <p>{formatMessage({ id: question.textId })}</p>
        </ActionDialog>
      )}
    </>
  );
}
