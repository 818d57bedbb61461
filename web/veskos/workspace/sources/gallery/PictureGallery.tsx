import { useFold } from '../../../../kit/form/useFold';
import { PICTURE_KINDS, type PictureTab, toPictureSource } from '../../../device/sources/pictureTabs';
import { holdsPictures } from '../../../device/sources/sourceTabs';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { NoSourceTip } from '../../../foundation/ui/NoSourceTip';
import { matchesSearch } from '../../../inputs/sources/librarySource';
import { DeviceSection } from '../DeviceSection';
import type { SourceListProps } from '../InputSourceWithGroup';

interface PictureGalleryProps extends SourceListProps {
  tab: PictureTab;
}

/** The pictures of one kind that the devices hold. */
export function PictureGallery({ snList, search, tab }: PictureGalleryProps) {
  const holders = snList.filter((sn) => holdsPictures(sn, PICTURE_KINDS[tab]));
  if (holders.length === 0) return <NoSourceTip sourceText={tab} />;
  return (
    <div className="screen-list-container">
      {holders.map((sn) => (
        <DeviceGallery key={sn} sn={sn} search={search} tab={tab} />
      ))}
    </div>
  );
}

function DeviceGallery({ sn, search, tab }: { sn: string; search: string; tab: PictureTab }) {
  const [isFolded, fold] = useFold(`pictures ${sn}`);
  const pictures = useDeviceValue(sn, DeviceStoreKey.pictureList, (list) => list);
  const sources = (pictures ?? [])
    .filter(({ pictureObj }) => pictureObj.type === PICTURE_KINDS[tab])
    .map((picture) => toPictureSource(sn, picture, tab))
    .filter((source) => matchesSearch(source, search));
  return <DeviceSection sn={sn} sources={sources} isOpen={!isFolded} onToggle={() => fold(!isFolded)} />;
}
