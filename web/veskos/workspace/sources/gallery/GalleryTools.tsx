/*
 * Draws the buttons above a gallery in one of two sets. Normally these import, capture and begin a
 * selection, beside the capacity bar; once the gallery has a selection, they tick all, export,
 * delete and end it. The selection lives in the gallery store, so beginning, changing or ending it
 * there is what switches the sets. One tip about transfers is worked out for both sets and blocks
 * the buttons that would start another or delete pictures.
 */
import { Camera, Download, ImagePlus, ListChecks } from 'lucide-react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { PictureType } from '../../../foundation/enums/source';
import type { PictureRecord } from '../../../foundation/types/picture';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { areAllTicked, tickShown } from '../../../foundation/utils/tickShown';
import { importGalleryPictures } from '../../../layers/gallery/chooseImport';
import { exportGalleryPictures } from '../../../layers/gallery/exportPictures';
import { getTransferObstacle } from '../../../layers/gallery/galleryBusyTip';
import { useGalleryImportStore } from '../../../layers/gallery/galleryImportStore';
import { type PictureSelection, selectPictures } from '../../../layers/gallery/galleryStore';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { isEditingLiveBkg } from '../../../layers/liveBkg/liveBkgEditStore';
import { GalleryCapacityBar } from './GalleryCapacityBar';
import type { GalleryDialog } from './galleryDialogs';

interface GalleryToolsProps {
  sn: string;
  kind: PictureType;
  /**
   * All pictures of this kind on the device, whatever the search, so that ticks on hidden pictures
   * still count.
   */
  pictures: readonly PictureRecord[];
  /** The pictures that a search leaves in the list. */
  shown: readonly PictureRecord[];
  /** The selected pictures in the selection mode, which has tools of its own. */
  selection: PictureSelection | undefined;
  /**
   * Opens a dialog that is drawn elsewhere; capturing and deleting go through it, while importing
   * starts at once.
   */
  onOpen(dialog: GalleryDialog): void;
}

export function GalleryTools({ sn, kind, pictures, shown, selection, onOpen }: GalleryToolsProps) {
  const formatMessage = useFormatMessage();
  // The result is not needed. The call draws the tools again when the answer of isEditingLiveBkg
  // changes, and with that the selector below asks for the obstacle anew.
  useEditorStore(isEditingLiveBkg);
  const transferTip = useGalleryImportStore(() => getTransferObstacle(sn));
  // One value gives both the title and the disabled state, so a blocked button also says why.
  // Import and capture take it; beginning a selection is possible during a transfer.
  const busy = { title: transferTip, disabled: transferTip !== undefined };
  // This return stands below the hooks, which have to run in the same order in both modes.
  if (selection)
    return (
      <SelectionTools
        sn={sn}
        pictures={pictures}
        shown={shown}
        selection={selection}
        transferTip={transferTip}
        onOpen={onOpen}
      />
    );
  return (
    <>
      <IconButton
        size="small"
        icon={ImagePlus}
        label={formatMessage({ id: 'import-txt' })}
        {...busy}
        onClick={() => importGalleryPictures(sn, kind)}
      />
      {/* Logos cannot be captured, as no input is that small. */}
      {kind !== PictureType.LOGO && (
        <IconButton
          size="small"
          icon={Camera}
          label={formatMessage({ id: 'capture' })}
          {...busy}
          onClick={() => onOpen({ kind: 'capture' })}
        />
      )}
      <IconButton
        size="small"
        icon={ListChecks}
        label={formatMessage({ id: 'gallery-select' })}
        disabled={pictures.length === 0}
        onClick={() => selectPictures({ sn, pictureType: kind, selectPictureIds: [] })}
      />
      <GalleryCapacityBar sn={sn} kind={kind} />
    </>
  );
}

/**
 * The kind is left out because the selection carries its own pictureType, and the selection is no
 * longer optional here.
 */
interface SelectionToolsProps extends Omit<GalleryToolsProps, 'kind'> {
  selection: PictureSelection;
  /** Why no other transfer can begin. */
  transferTip: string | undefined;
}

function SelectionTools({ sn, pictures, shown, selection, transferTip, onOpen }: SelectionToolsProps) {
  const formatMessage = useFormatMessage();
  // Reading the ids against the present pictures drops those that have gone from the device in the
  // meantime. The count, the export and the deletion all use this list, not the raw ids.
  const chosen = pictures.filter(({ pictureId }) => selection.selectPictureIds.includes(pictureId));
  const shownIds = shown.map(({ pictureId }) => pictureId);
  // An empty choice is named before a running transfer, as it is what the operator can mend.
  // Undefined means that export and deletion are open.
  const lack = chosen.length === 0 ? formatMessage({ id: 'gallery-select-first' }) : transferTip;
  // Works on the ids that the search leaves, as does the pressed state of the button, so ticking
  // all under a search is about the visible pictures.
  const selectAll = () =>
    selectPictures({ ...selection, selectPictureIds: tickShown(selection.selectPictureIds, shownIds) });

  // Export is given a callback that ends the selection. Deletion passes the chosen pictures to a
  // dialog and leaves the selection as it is at this point.
  return (
    <>
      <span role="status">{formatMessage({ id: 'gallery-selected' }, { count: chosen.length })}</span>
      <button
        type="button"
        className="chip"
        aria-pressed={areAllTicked(selection.selectPictureIds, shownIds)}
        onClick={selectAll}
      >
        {formatMessage({ id: 'common-action-All' })}
      </button>
      <IconButton
        size="small"
        icon={Download}
        label={formatMessage({ id: 'export-txt' })}
        title={lack}
        disabled={lack !== undefined}
        onClick={() => exportGalleryPictures(sn, chosen, () => selectPictures(undefined))}
      />
      <IconButton
        size="small"
        icon="icon-shanchu"
        label={formatMessage({ id: 'common-delete' })}
        title={lack}
        disabled={lack !== undefined}
        onClick={() => onOpen({ kind: 'delete', pictures: chosen })}
      />
      <KitButton size="small" onClick={() => selectPictures(undefined)}>
        {formatMessage({ id: 'gallery-select-end' })}
      </KitButton>
    </>
  );
}
