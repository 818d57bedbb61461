/*
 * Offers renaming, cropping and deleting for one picture of a device. Renaming and deleting hand a
 * dialog to the owner through onOpen, while cropping calls the import layer directly. The entry
 * for cropping appears only if the device's feature description supports overwriting pictures of
 * this type; a missing description counts as no support.
 */
import { Crop, Pencil, Trash2 } from 'lucide-react';
import { toast } from '../../../../kit/toast/toast';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import type { PictureRecord } from '../../../foundation/types/picture';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../../foundation/ui/PopupMenu';
import { cropGalleryPicture } from '../../../layers/gallery/chooseImport';
import { getLiveBkgObstacle } from '../../../layers/gallery/galleryBusyTip';
import type { GalleryDialog } from './galleryDialogs';

interface PictureMenuProps {
  sn: string;
  picture: PictureRecord;
  onOpen(dialog: GalleryDialog): void;
}

/** Whether a picture can be replaced by a part of itself. */
const supportsCrop = (sn: string, { pictureObj }: PictureRecord) =>
  readDeviceXml(sn)?.feature()?.find('Pictures.OverWriteImport.Picture', pictureObj.type, 'Type')?.supports() ?? false;

export function PictureMenu({ sn, picture, onOpen }: PictureMenuProps) {
  const formatMessage = useFormatMessage();
  // The reason is empty when cropping could begin; otherwise it is shown, since the menu has
  // closed by then.
  async function crop(): Promise<void> {
    const reason = await cropGalleryPicture(sn, picture);
    if (reason) toast.error(reason);
  }

  // The entries carry message ids, kept as literals by the closing as const, and are translated
  // when the menu is drawn.
  const items = [
    {
      key: 'rename',
      icon: <Pencil aria-hidden />,
      label: 'rename',
      onClick: () => onOpen({ kind: 'rename', picture }),
    },
    ...(supportsCrop(sn, picture)
      ? [{ key: 'crop', icon: <Crop aria-hidden />, label: 'crop-radio-crop', onClick: crop } as const]
      : []),
    {
      key: 'delete',
      icon: <Trash2 aria-hidden />,
      label: 'common-delete',
      danger: true,
      // The obstacle is asked for at the click, not while drawing, as the menu does not follow the
      // state behind it. The dialog takes a list, so the single picture is wrapped in one.
      onClick() {
        const reason = getLiveBkgObstacle();
        if (reason) toast.info(reason);
        else onOpen({ kind: 'delete', pictures: [picture] });
      },
    },
  ] as const;
  // Names the picture, so that the otherwise equal buttons of the tiles can be told apart by a
  // screen reader.
  const label = formatMessage({ id: 'source-library-more' }, { name: picture.general.name });
  return (
    <PopupMenu
      items={items.map((item) => ({ ...item, label: formatMessage({ id: item.label }) }))}
      placement="bottomRight"
    >
      <IconButton className="more" size="small" icon="icon-more" label={label} />
    </PopupMenu>
  );
}
