import { LayerSourceTabLabel as Tab } from '../../../foundation/enums/source';
import { PictureGallery } from '../gallery/PictureGallery';
import type { SourceListProps } from '../InputSourceWithGroup';

/** What can be shown over the whole programme of a device. */
export const OsdTab = (props: SourceListProps) => <PictureGallery {...props} tab={Tab.OSDPicture} />;
