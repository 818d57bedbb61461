import type { Size } from '../../../common/geometry/shapes';

interface ScaledPicture {
  /** The picture as a data URL, or as Base64 text of this type. */
  base64: string;
  srcWidth: number;
  srcHeight: number;
  scaleWidth: number;
  scaleHeight: number;
  type: string;
}

/** Scales a picture to another size. Rejects when the picture cannot be read. */
export async function scaleBase64Image(picture: ScaledPicture): Promise<string> {
  const { base64, srcWidth, srcHeight, scaleWidth, scaleHeight, type } = picture;
  const image = new Image();
  image.src = base64.startsWith('data:') ? base64 : `data:${type};base64,${base64}`;
  await image.decode();
  return draw({ width: scaleWidth, height: scaleHeight }, type, (context) =>
    context.drawImage(image, 0, 0, srcWidth, srcHeight, 0, 0, scaleWidth, scaleHeight),
  );
}

export function imageToDataUrl(
  image: HTMLImageElement,
  {
    width = image.width,
    height = image.height,
    targetType = 'image/png',
  }: Partial<Size> & { targetType?: string } = {},
) {
  const url = draw({ width, height }, targetType, (context) => context.drawImage(image, 0, 0, width, height));
  return { url, ratio: { height: image.height, width: image.width } };
}

function draw(size: Size, type: string, paint: (context: CanvasRenderingContext2D) => void): string {
  const canvas = Object.assign(document.createElement('canvas'), size);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot draw pictures.');
  paint(context);
  return canvas.toDataURL(type);
}
