import { useState } from 'react';
import { ProgressPanel } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { PictureType } from '../../../foundation/enums/source';
import { PictureTransferMessage as State } from '../../../foundation/enums/timing';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useGalleryImportStore } from '../../../layers/gallery/galleryImportStore';
import { cancelGalleryTransfer, isTransferRunning } from '../../../layers/gallery/galleryTransfers';

/** How far an import, export or capture is, and how it has ended. A running one is cancelled only after a question. */
export function GalleryTransferProgress({ sn, kind }: { sn: string; kind: PictureType }) {
  const formatMessage = useFormatMessage();
  const transfer = useGalleryImportStore(({ galleryImportList }) => galleryImportList[sn]);
  const [isAsking, setAsking] = useState(false);
  if (transfer?.importType !== kind) return null;

  const { actionState, percent, needImportImages, galleryError } = transfer;
  const isRunning = isTransferRunning(transfer);
  const isImport = needImportImages.length > 0;
  const missing = !isRunning && isImport ? { num: needImportImages.length } : undefined;
  const close = () => cancelGalleryTransfer(sn);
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
      {isAsking && isRunning && (
        <ActionDialog
          titleId="common-action-cancel"
          okId="common-action-yes"
          act={async () => close() as undefined}
          onClose={() => setAsking(false)}
        >
          <p>{formatMessage({ id: CANCEL_QUESTIONS[actionState] ?? 'picture-is-cancel-import' })}</p>
        </ActionDialog>
      )}
    </>
  );
}

const CANCEL_QUESTIONS = {
  [State.Exporting]: 'picture-is-cancel-export',
  [State.SavePicture]: 'gallery-cancel-capture',
} as Partial<Record<State, 'picture-is-cancel-export' | 'gallery-cancel-capture'>>;
