import { LayerSourceTabLabel as Tab } from '../../../foundation/enums/source';
import type { SourceListProps } from '../InputSourceWithGroup';
import { PictureGallery } from './PictureGallery';

/** The pictures that can be shown on ordinary layers. */
export const GalleryTab = (props: SourceListProps) => <PictureGallery {...props} tab={Tab.Gallery} />;

export const LogoTab = (props: SourceListProps) => <PictureGallery {...props} tab={Tab.LogoPicture} />;
