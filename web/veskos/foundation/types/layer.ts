import type {
  BORDER,
  CUT_FILL,
  IMAGE_QUALITY,
  LAYER,
  MASK,
  SCREEN_RESOURCES,
} from '../../api/contract/records/layerShapes';
import type { Of } from '../../api/contract/records/shape';

/** Identifies a source. The type says which list the id refers to. */
export type SourceReference = LayerRecord['source']['primary'];
export type LayerSource = LayerRecord['source'];
export type LayerGeneral = LayerRecord['general'];
export type LayerCrop = LayerRecord['crop'];

/** The edges of a mask. Devices spell the lower edge "buttom". */
export type MaskEdge = 'top' | 'buttom' | 'left' | 'right';

export type LayerMask = Of<typeof MASK>;
export type LayerBorder = Of<typeof BORDER>;
export type LayerShadow = LayerRecord['shadow'];
export type LayerImageQuality = Of<typeof IMAGE_QUALITY>;
export type LayerKeyFrame = LayerRecord['keyFrame'];
export type LayerCutFill = Of<typeof CUT_FILL>;
export type LayerRecord = Of<typeof LAYER>;
export type ScreenResources = Of<typeof SCREEN_RESOURCES>;
