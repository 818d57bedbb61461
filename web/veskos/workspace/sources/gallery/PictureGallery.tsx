/*
 * Lists a gallery for each device that can hold pictures of the chosen tab, or a tip when there is
 * none.
 */
import { PICTURE_KINDS, type PictureTab } from '../../../device/sources/pictureTabs';
import { holdsPictures } from '../../../device/sources/sourceTabs';
import type { SourceListProps } from '../InputSourceWithGroup';
import { NoSourceTip } from '../NoSourceTip';
import { DeviceGallery } from './DeviceGallery';
import './gallery.css';

interface PictureGalleryProps extends SourceListProps {
  tab: PictureTab;
}

/** The pictures of one kind that the devices hold. */
export function PictureGallery({ snList, search, tab }: PictureGalleryProps) {
  // Keeps the order of snList.
  const holders = snList.filter((sn) => holdsPictures(sn, PICTURE_KINDS[tab]));
  if (holders.length === 0) return <NoSourceTip sourceText={tab} />;
  // The key joins device and tab, so changing the tab mounts new galleries and no local state
  // passes from one kind to the other.
  return (
    <div className="screen-list-container">
      {holders.map((sn) => (
        <DeviceGallery key={`${sn} ${tab}`} sn={sn} search={search} tab={tab} />
      ))}
    </div>
  );
}
