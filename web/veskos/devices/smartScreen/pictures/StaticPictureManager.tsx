import { Checkbox } from 'antd';
import { useEffect, useRef, useState } from 'react';
import { toggleEntry } from '../../../../common/toggleEntry';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { chooseFiles } from '../../../api/files/chooseFiles';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { keptPictures } from '../../../device/reports/serviceData';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { formatMessage as formatNow } from '../../../foundation/messages/lookup';
import { picturePollingState } from '../../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { FileInput } from '../../../foundation/ui/FileInput';
import { IconButton } from '../../../foundation/ui/IconButton';
import { InfoDialog } from '../../../foundation/ui/InfoDialog';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTicks } from '../../../foundation/ui/useTicks';
import { PICTURE_EXTENSIONS } from '../../../layers/gallery/checkPictures';
import { toPictureFile } from '../../../layers/gallery/chooseImport';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { findUploadObstacle, MAX_PICTURE_COUNT, readFreeMb } from './checkUpload';
import { SlideshowFields } from './SlideshowFields';
import { StaticPictureCard } from './StaticPictureCard';
import { deletePictures, listInOrder, movePicture, uploadPictures } from './slideshow';
import { useTileOrder } from './useTileOrder';

/** What the shell answers for too many bytes at once. */
const TOO_LARGE = 104;

/**
 * The section with the pictures that the smart screen shows in turn. They are uploaded, put in order and deleted here.
 */
export function StaticPictureManager() {
  const formatMessage = useFormatMessage();
  const polling = useAtomValue(picturePollingState);
  const pictures = listInOrder(polling);
  const { isRead, failure, readAgain } = useServiceReading(keptPictures.read);
  /** The ids of the pictures to delete in edit mode, and otherwise undefined. */
  const [selected, setSelected] = useTicks(pictures.map(({ id }) => id));
  const [hoveredId, setHovered] = useState(-1);
  const [doomed = [], setDoomed] = useTicks(pictures.map(({ id }) => id));
  const [obstacle, setObstacle] = useState<string>();
  const [isUploading, setUploading] = useState(false);
  const fileInput = useRef<HTMLInputElement>(null);
  const tiles = useTileOrder(
    pictures.map(({ id }) => id),
    (id, targetId) => void movePicture(id, targetId),
  );
  const freeMb = useFreeMb(pictures.length);

  async function upload(files: readonly File[]): Promise<string | undefined> {
    if (files.length === 0) return undefined;
    // Other pictures may have come while a disk was being chosen.
    const reason = await findUploadObstacle(files, picturePollingState.get().pictureList.length);
    const refusal = reason ? undefined : await uploadPictures(files);
    return reason ?? (refusal && describeRefusal(refusal));
  }

  async function uploadChosen(files: readonly File[]): Promise<void> {
    setUploading(true);
    setObstacle(await upload(files));
    setUploading(false);
  }

  function importFromDisk(): void {
    const counts = { current: pictures.length, max: MAX_PICTURE_COUNT };
    if (counts.current >= counts.max) {
      setObstacle(formatMessage({ id: 'dorazi-static-img-upload-limit' }, counts));
      return;
    }
    void chooseFiles(
      { titleId: 'dorazi-static-img', snList: [], extensions: PICTURE_EXTENSIONS, isMultiple: true },
      async (path) => {
        const answer = await window.desktopBridge?.handleGalleryImport({ path });
        return answer?.code === ReplyCode.success ? upload(answer.data.map(toPictureFile)) : explainUnread(answer);
      },
    );
  }

  if (failure && !isRead) return <ReadingFailure failure={failure} onRetry={readAgain} />;
  const isAllSelected = pictures.length > 0 && selected?.length === pictures.length;
  return (
    <section className="static-pictures" aria-label={formatMessage({ id: 'dorazi-static-img' })}>
      <header>
        <h2>{formatMessage({ id: 'dorazi-static-img' })}</h2>
        <span className="quiet">
          {formatMessage(
            { id: 'dorazi-static-img-upload-count' },
            { current: pictures.length, max: MAX_PICTURE_COUNT },
          )}
        </span>
        {freeMb !== undefined && (
          <span className="quiet">
            {formatMessage({ id: 'dorazi-static-img-space-left' }, { num: Math.floor(freeMb) })}
          </span>
        )}
        <span role="status">
          {tiles.held && `${formatMessage({ id: 'dorazi-program-list' })} ${tiles.held.at + 1}`}
        </span>
        <span className="spring" />
        {selected ? (
          <>
            <IconButton
              icon="icons-trash"
              label={formatMessage({ id: 'common-delete' })}
              disabled={selected.length === 0}
              onClick={() => setDoomed(selected)}
            />
            <Checkbox
              checked={isAllSelected}
              disabled={pictures.length === 0}
              indeterminate={!isAllSelected && selected.length > 0}
              onChange={() => setSelected(isAllSelected ? [] : pictures.map(({ id }) => id))}
            >
              {formatMessage({ id: 'select-all' })}
            </Checkbox>
            <KitButton onClick={() => setSelected(undefined)}>
              {formatMessage({ id: 'common-action-cancel' })}
            </KitButton>
          </>
        ) : (
          <>
            <KitButton disabled={pictures.length === 0} onClick={() => setSelected([])}>
              {formatMessage({ id: 'common-action-edit' })}
            </KitButton>
            <KitButton
              icon={<KitIcon type="icon-all_interface_usb_grey" />}
              data-command="import-pictures"
              onClick={importFromDisk}
            >
              {formatMessage({ id: 'import-txt' })}
            </KitButton>
            <KitButton
              type="primary"
              data-command="upload-pictures"
              loading={isUploading}
              onClick={() => fileInput.current?.click()}
            >
              {formatMessage({ id: 'device-source-inner-local' })}
            </KitButton>
          </>
        )}
        <FileInput
          ref={fileInput}
          id="smart-screen-pictures"
          extensions={PICTURE_EXTENSIONS}
          isMultiple
          onChoose={(files) => void uploadChosen(files)}
        />
      </header>
      <SlideshowFields polling={polling} />
      {isRead && pictures.length === 0 && <p className="no-rows">{formatMessage({ id: 'dorazi-no-pictures' })}</p>}
      <ul ref={tiles.hostTiles} aria-description={formatMessage({ id: 'dorazi-order-hint' })}>
        {pictures.map((picture) => (
          <StaticPictureCard
            key={picture.id}
            picture={picture}
            hoveredId={hoveredId}
            tiles={tiles}
            isEditing={selected !== undefined}
            selectedIds={selected ?? []}
            onToggle={(id) => setSelected((old = []) => toggleEntry(old, id))}
            onHover={setHovered}
            onDelete={(id) => setDoomed([id])}
          />
        ))}
      </ul>
      {doomed.length > 0 && (
        <ActionDialog
          titleId="dorazi-static-img"
          okId="common-action-yes"
          cancelId="common-action-no"
          isDangerous
          act={async () => {
            const refusal = await deletePictures(doomed);
            // Others may have been chosen while the service was silent.
            if (!refusal) setSelected((now) => (now?.some((id) => !doomed.includes(id)) ? now : undefined));
            return refusal;
          }}
          onClose={() => setDoomed(undefined)}
        >
          <p>
            {formatMessage({ id: doomed.length > 1 ? 'picture-is-delete-selected-picture' : 'dorazi-del-img-msg' })}
          </p>
        </ActionDialog>
      )}
      {obstacle && (
        <InfoDialog titleId="dorazi-static-img" onClose={() => setObstacle(undefined)}>
          {obstacle}
        </InfoDialog>
      )}
    </section>
  );
}

/** Gives the room that is left for pictures, which is read again whenever there are more or fewer of them. */
function useFreeMb(pictureCount: number): number | undefined {
  const [freeMb, setFreeMb] = useState<number>();
  useEffect(() => {
    let isOver = false;
    void readFreeMb().then((read) => {
      if (!isOver) setFreeMb(read);
    });
    return () => {
      isOver = true;
    };
  }, [pictureCount]);
  return freeMb;
}

/** Says why the shell has read none of the chosen files, and names those that are no pictures. */
function explainUnread(answer: { code: number; data?: unknown } | undefined): string {
  if (answer?.code === TOO_LARGE) return formatNow({ id: 'gallery-import-too-large' });
  const { invalidFileNames } = (answer?.data ?? {}) as { invalidFileNames?: string[] };
  if (!invalidFileNames?.length) return formatNow({ id: 'import-fail' });
  const name = invalidFileNames.join(formatNow({ id: 'dorazi-upload-img-msg-oversize-name-separator' }));
  return formatNow({ id: 'dorazi-upload-img-msg-invalid-name' }, { name });
}
