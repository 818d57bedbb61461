import { create } from 'zustand';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { PictureType } from '../../foundation/enums/source';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import type { LibraryGroup } from '../../inputs/sources/sourceGroups';
import type { GalleryDialog } from './gallery/galleryDialogs';

/** The box at the pointer during a drag, in pixels of the page. Its corner is at the pointer. */
export interface DragBoxStyle extends Rectangle {
  /** The name of what is dragged. */
  name: string;
  /** The dragged source, whose picture the box shows. */
  source?: LibrarySource;
  isAllowed: boolean;
  /** Why a drop here would be refused. */
  reason?: string;
}

export type SourceDialog =
  | { kind: 'createCrop' | 'renameCrop' | 'deleteCrop'; source: LibrarySource }
  | { kind: 'editGroup'; sn: string; group?: LibraryGroup }
  | { kind: 'deleteGroup'; sn: string; group: LibraryGroup }
  | { kind: 'gallery'; sn: string; pictureType: PictureType; about: GalleryDialog };

/**
 * What has to outlive the tile from which a drag began: the list draws only the devices that are in view.
 * @owner view
 */
export const useSourcePanelStore = create<{ dragBoxStyle?: DragBoxStyle; dialog?: SourceDialog }>(() => ({}));

export const setDragBoxStyle = (dragBoxStyle: DragBoxStyle | undefined) =>
  useSourcePanelStore.setState({ dragBoxStyle });

export const setSourceDialog = (dialog: SourceDialog | undefined) => useSourcePanelStore.setState({ dialog });
