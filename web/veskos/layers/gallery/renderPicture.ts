import type { Rectangle, Size } from '../../../common/geometry/shapes';

/** A part of a picture, and the size at which it is to be drawn. */
export interface PictureCut {
  from: Rectangle;
  to: Size;
}

/** Draws a part of a picture anew. A type that the browser cannot write becomes PNG. Fails when it does not decode. */
export async function renderPicture(file: Blob, { from, to }: PictureCut): Promise<Blob> {
  const bitmap = await createImageBitmap(file);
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

/** Reads the size of a picture. It is 0 × 0 for a file that is no picture. */
export async function readImageSize(file: Blob): Promise<Size> {
  try {
    const bitmap = await createImageBitmap(file);
    const { width, height } = bitmap;
    bitmap.close();
    return { width, height };
  } catch {
    return { width: 0, height: 0 };
  }
}
