/*
 * Draws the foldable list of one device's pictures of one kind, with tools above and a tile for
 * each picture that the search leaves. Pictures come from the device's section of the store, and
 * the selection from the gallery store, which turns the tiles into tickable ones. Dialogs are not
 * drawn here but handed to the source panel's store, so they outlive this list. What stands in the
 * way of using a picture is gathered from the fold, the device and the picture itself.
 */
import { toast } from '../../../../kit/toast/toast';
import { useEmptyText } from '../../../device/hooks/useEmptyText';
import { PICTURE_KINDS, type PictureTab, toPictureSource } from '../../../device/sources/pictureTabs';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import type { PictureRecord } from '../../../foundation/types/picture';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useFileDrop } from '../../../foundation/ui/useFileDrop';
import { matchesSearch } from '../../../inputs/sources/librarySource';
import { importDroppedGalleryPictures } from '../../../layers/gallery/chooseImport';
import { selectPictures, useGalleryStore } from '../../../layers/gallery/galleryStore';
import { DeviceFold } from '../DeviceFold';
import { SourceTile } from '../SourceTile';
import { setSourceDialog } from '../sourcePanelStore';
import { useSourceFold } from '../useSourceFold';
import { GalleryTools } from './GalleryTools';
import { GalleryTransferProgress } from './GalleryTransferProgress';
import type { GalleryDialog } from './galleryDialogs';
import { PictureMenu } from './PictureMenu';
import { useGalleryBusyTip } from './useGalleryBusyTip';
import { useOsdObstacle } from './useOsdObstacle';

interface DeviceGalleryProps {
  sn: string;
  search: string;
  tab: PictureTab;
  /** Stands in place of the device's name where that is around the gallery. */
  titleId?: MessageId;
}

/** The pictures of one device. Files that are dropped here are imported. */
export function DeviceGallery({ sn, search, tab, titleId }: DeviceGalleryProps) {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText([sn]);
  const kind = PICTURE_KINDS[tab];
  // The key names the device but not the tab, so the picture tabs of one device share their fold.
  const [isOpen, toggleFold] = useSourceFold(`pictures ${sn}`);
  const openDialog = (about: GalleryDialog) => setSourceDialog({ kind: 'gallery', sn, pictureType: kind, about });
  // Until the device's section is there, the gallery counts as empty.
  const all = useDeviceSection(sn, DeviceStoreKey.pictureList) ?? [];
  // The section holds pictures of every kind together.
  const pictures = all.filter(({ pictureObj }) => pictureObj.type === kind);
  // The store has one selection, which belongs to one device and one kind. Other galleries get
  // undefined here and so stay out of the selection mode.
  const selection = useGalleryStore((state) =>
    state.selection?.sn === sn && state.selection.pictureType === kind ? state.selection : undefined,
  );

  // The import gives back a reason when something prevents it, and that is shown as an error.
  const { place, isOver } = useFileDrop<HTMLDivElement>(async (files) => {
    const reason = await importDroppedGalleryPictures(sn, kind, files);
    if (reason) toast.error(reason);
  });

  function toggle({ pictureId }: PictureRecord): void {
    if (!selection) return;
    // Taking the id out first also tells whether it was in: from [3, 5], a click on 5 leaves [3],
    // which is shorter, so the result is [3]. A click on 7 leaves [3, 5] as long as before, so 7
    // is added.
    const others = selection.selectPictureIds.filter((id) => id !== pictureId);
    const isChosen = others.length < selection.selectPictureIds.length;
    selectPictures({ ...selection, selectPictureIds: isChosen ? others : [...others, pictureId] });
  }

  // Goes to the fold and also takes the menu from the tiles, so no picture is renamed, cropped or
  // deleted from there while the gallery is busy.
  const busyTip = useGalleryBusyTip(sn);
  const osdObstacle = useOsdObstacle(sn, kind);
  const loadingTip = formatMessage({ id: 'device-gallery-loading-tip' });
  // The search narrows the tiles alone. The tools get both lists, since ticked pictures that the
  // search hides remain selected.
  const shown = pictures.filter((picture) => matchesSearch(toPictureSource(sn, picture, tab), search));
  return (
    <div ref={place} className="device-gallery" data-over={isOver}>
      <DeviceFold
        sn={sn}
        titleId={titleId}
        isOpen={isOpen}
        onToggle={toggleFold}
        tools={
          <GalleryTools
            sn={sn}
            kind={kind}
            pictures={pictures}
            shown={shown}
            selection={selection}
            onOpen={openDialog}
          />
        }
        busyTip={busyTip}
        notice={<GalleryTransferProgress sn={sn} kind={kind} />}
      >
        {(obstacle) =>
          shown.length === 0 ? (
            <p>{describeEmpty(search ? 'search-data-empty' : 'gallery-empty')}</p>
          ) : (
            <ul>
              {shown.map((picture) => (
                <SourceTile
                  key={picture.pictureId}
                  source={toPictureSource(sn, picture, tab)}
                  obstacle={obstacle ?? osdObstacle ?? (picture.process === 'unStart' ? loadingTip : undefined)}
                  menu={!busyTip && <PictureMenu sn={sn} picture={picture} onOpen={openDialog} />}
                  choice={
                    selection && {
                      isChosen: selection.selectPictureIds.includes(picture.pictureId),
                      // Without a selection the choice is undefined. The obstacle of a tile is the
                      // first found: the fold's, then the one for OSD pictures, then that the
                      // picture has not been loaded.
                      onToggle: () => toggle(picture),
                    }
                  }
                />
              ))}
            </ul>
          )
        }
      </DeviceFold>
    </div>
  );
}
