import type { Size } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { lasting } from '../../api/stores/terms';
import { LayerSourceType, PictureType } from '../../foundation/enums/source';
import { PictureTransferMessage } from '../../foundation/enums/timing';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import { findReferredLayer, isLiving, refTo } from '../actions/layerRefs';
import { getAskedSource } from '../actions/replaceLayerSource';
import { setCutLayerSource } from '../attributes/cutFill';
import type { EditorLayer } from '../editorTypes';
import { findUploadFlaw, formatPictureFlaw } from './checkPictures';
import { getTransferObstacle } from './galleryBusyTip';
import { getGalleryImport, type UploadRecord } from './galleryImportStore';
import { waitForNewPicture } from './galleryTransfers';
import { importPictures } from './importQueue';

const SQUARE: Size = { width: 1080, height: 1080 };
const WIDE: Size = { width: 1920, height: 1080 };
const ROUND = 'M50,2 A48,48 0 0 1 50,98 A48,48 0 0 1 50,2 Z';
const BOX = 'M2,2 H98 V98 H2 Z';

/** The shapes that a fill can be cut to, as paths in a box of 100 × 100. Each has the text of its name. */
const SHAPES = {
  circle: [SQUARE, ROUND],
  square: [SQUARE, BOX],
  rectangle: [WIDE, BOX],
  diamond: [SQUARE, 'M50,2 L98,50 L50,98 L2,50 Z'],
  ellipse: [WIDE, ROUND],
  triangle: [SQUARE, 'M50,6 L98,92 H2 Z'],
  heart: [SQUARE, 'M50,94 C10,62 2,46 2,30 C2,4 38,0 50,24 C62,0 98,4 98,30 C98,46 90,62 50,94 Z'],
  cloud: [WIDE, 'M24,88 C-4,88 -2,48 20,48 C20,14 56,2 66,30 C88,22 100,44 88,56 C104,66 98,88 80,88 Z'],
  fourPointed: [SQUARE, 'M50,2 L61,39 L98,50 L61,61 L50,98 L39,61 L2,50 L39,39 Z'],
  fivePointed: [SQUARE, 'M50,3 L62,38 L99,38 L69,60 L80,96 L50,74 L20,96 L31,60 L1,38 L38,38 Z'],
} as const satisfies Partial<Record<MessageId, readonly [Size, string]>>;

export type CutShape = keyof typeof SHAPES;
export const CUT_SHAPES = Object.keys(SHAPES) as CutShape[];

/** Draws a shape as a picture. White lets the fill through, and black hides it. */
async function drawShape(shape: CutShape): Promise<UploadRecord> {
  const [size, path] = SHAPES[shape];
  const canvas = new OffscreenCanvas(size.width, size.height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('[gallery] canvas 2d context unavailable');
  context.fillRect(0, 0, size.width, size.height);
  context.scale(size.width / 100, size.height / 100);
  context.fillStyle = 'white';
  context.fill(new Path2D(path));
  const type = 'image/png';
  return {
    size,
    file: new File([await canvas.convertToBlob({ type })], `${formatMessage({ id: shape })}.png`, { type }),
  };
}

const findShape = (sn: string, shape: CutShape) => {
  const [size] = SHAPES[shape];
  const name = formatMessage({ id: shape });
  return readDevicePictureList(sn).find(
    ({ pictureObj, general }) =>
      pictureObj.type === PictureType.BKG &&
      general.name === name &&
      general.width === size.width &&
      general.height === size.height,
  )?.pictureId;
};

/**
 * Gives a cut layer a shape. The device shows only what is in its gallery, so a missing shape is added there first.
 * Gives the reason when that has not worked.
 */
export async function setCutLayerShape(cut: EditorLayer, shape: CutShape): Promise<string | undefined> {
  const { sn } = cut;
  const ref = refTo(cut);
  const isSameDevice = lasting(sn);
  if (findShape(sn, shape) === undefined) {
    const record = await drawShape(shape);
    const flaw = findUploadFlaw(sn, PictureType.BKG, [record]);
    const obstacle = getTransferObstacle(sn) ?? (flaw && formatPictureFlaw(flaw, sn, PictureType.BKG));
    if (obstacle) return obstacle;
    await importPictures(sn, PictureType.BKG, [record]);
    const isImported = getGalleryImport(sn)?.actionState === PictureTransferMessage.ImportSuccess;
    if (isImported) await waitForNewPicture(sn, () => findShape(sn, shape) !== undefined);
  }
  if (!isSameDevice()) return undefined;
  const sourceId = findShape(sn, shape);
  if (sourceId === undefined) return formatMessage({ id: 'import-fail' });
  // After a take, the id may name a layer on air.
  if (!isLiving(ref)) return formatMessage({ id: 'source-drop-overtaken' });
  // An import takes a while. What was chosen for the layer since then is the newer wish.
  const now = findReferredLayer(ref);
  if (now && !isEqual(getAskedSource(now), getAskedSource(cut))) return undefined;
  await setCutLayerSource(cut, { sourceType: LayerSourceType.BKG, sourceId });
  return undefined;
}
