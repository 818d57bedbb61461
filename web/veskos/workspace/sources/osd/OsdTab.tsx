import { holdsPictures } from '../../../device/sources/sourceTabs';
import { PictureType, LayerSourceTabLabel as Tab } from '../../../foundation/enums/source';
import { PictureGallery } from '../gallery/PictureGallery';
import type { SourceListProps } from '../InputSourceWithGroup';
import { OsdPresetPanel } from './OsdPresetPanel';

/** What can be shown over the whole programme of a device: texts, a clock and the weather, or a picture. */
export const OsdTab = (props: SourceListProps) => (
  <div className="osd-tab">
    <OsdPresetPanel {...props} />
    {props.snList.some((sn) => holdsPictures(sn, PictureType.OSD)) && (
      <PictureGallery {...props} tab={Tab.OSDPicture} />
    )}
  </div>
);
