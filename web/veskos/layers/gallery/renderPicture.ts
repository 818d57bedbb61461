import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { Slots } from '../../device/core/loadSlots';
import { decodePicture } from '../../foundation/utils/decodePicture';

/** A part of a picture, and the size at which it is to be drawn. */
export interface PictureCut {
  from: Rectangle;
  to: Size;
}

/** Draws a part of a picture anew. A type that the browser cannot write becomes PNG. Fails when it does not decode. */
export async function renderPicture(file: Blob, { from, to }: PictureCut): Promise<Blob> {
  const bitmap = await decodePicture(file);
  try {
    const canvas = new OffscreenCanvas(Math.floor(to.width), Math.floor(to.height));
    const context = canvas.getContext('2d');
    if (!context) throw new Error('[gallery] canvas 2d context unavailable');
    context.imageSmoothingQuality = 'high';
    context.drawImage(bitmap, from.x, from.y, from.width, from.height, 0, 0, canvas.width, canvas.height);
    return await canvas.convertToBlob({ type: file.type });
  } finally {
    bitmap.close();
  }
}

/** How many pictures are decoded at once. Each takes the memory of the whole picture. */
export const decodeSlots = new Slots(2);

/** Reads the size of a picture. It is 0 × 0 for a file that does not decode, which its head alone would not tell. */
export const readImageSize = (file: Blob): Promise<Size> =>
  decodeSlots.use(async () => {
    try {
      const bitmap = await decodePicture(file);
      const { width, height } = bitmap;
      bitmap.close();
      return { width, height };
    } catch {
      return { width: 0, height: 0 };
    }
  });
