import { LayerSourceTabLabel as Tab } from '../../../foundation/enums/source';
import { PictureGallery } from '../gallery/PictureGallery';
import type { SourceListProps } from '../InputSourceWithGroup';

/** What can be shown behind all layers of a screen. */
export const BackgroundTab = (props: SourceListProps) => <PictureGallery {...props} tab={Tab.Bkg} />;
