import { LayerSourceType } from '../../foundation/enums/source';
import { replaceLayerSource } from '../actions/replaceLayerSource';
import type { EditorLayer } from '../editorTypes';

/** Takes the picture off an OSD layer. The layer stays, and the picture stays in the gallery. */
export const clearOsdPicture = ({ sn, layerId }: Pick<EditorLayer, 'sn' | 'layerId'>): Promise<boolean> =>
  replaceLayerSource({ sn, id: layerId }, { sourceId: 0, sourceType: LayerSourceType.pictureOSD });
