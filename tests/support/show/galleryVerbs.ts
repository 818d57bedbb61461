import type { Hands } from './hands';
import { sourceTile } from './layerVerbs';

export const deviceGallery = (sn: string) => `.device-gallery:has([data-device=${sn}])`;

export interface PaintedFile {
  name: string;
  width: number;
  height: number;
  /** The colours of the left and the right half, in CSS. */
  colours: readonly [left: string, right: string];
  /** Whether the picture has noise like a photograph, and so takes long to encode. */
  isGrained?: boolean;
}

/** What an operator does in the galleries of the source library. */
export const galleryVerbs = ({ page, click, until }: Hands) => ({
  tile: sourceTile,

  openTab: (tab: string) => click(`.source-library [role=tab][title="${tab}"]`),

  /** Paints pictures in the page, and drops them on the gallery of a device as if they came from the desktop. */
  async dropFiles(sn: string, files: readonly PaintedFile[]): Promise<void> {
    await until(deviceGallery(sn));
    await page.$eval(
      deviceGallery(sn),
      async (gallery, files) => {
        const dataTransfer = new DataTransfer();
        const grain = new OffscreenCanvas(256, 256);
        const noise = new ImageData(grain.width, grain.height);
        crypto.getRandomValues(new Uint8Array(noise.data.buffer, 0, 65_536));
        grain.getContext('2d')?.putImageData(noise, 0, 0);
        for (const { name, width, height, colours, isGrained } of files) {
          const canvas = new OffscreenCanvas(width, height);
          const context = canvas.getContext('2d');
          colours.forEach((colour, at) => {
            if (context) context.fillStyle = colour;
            context?.fillRect((at * width) / 2, 0, width / 2, height);
          });
          if (context && isGrained) {
            context.fillStyle = context.createPattern(grain, 'repeat') ?? '';
            context.fillRect(0, 0, width, height);
          }
          dataTransfer.items.add(new File([await canvas.convertToBlob()], name, { type: 'image/png' }));
        }
        gallery.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }));
      },
      files,
    );
  },
});
