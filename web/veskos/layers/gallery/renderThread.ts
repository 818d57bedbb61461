// This file starts a thread that draws one picture anew.
import { type PictureCut, renderPicture } from './renderPicture';

addEventListener('message', async ({ data: { file, cut } }: MessageEvent<{ file: Blob; cut: PictureCut }>) => {
  try {
    postMessage({ drawn: await renderPicture(file, cut) });
  } catch (error) {
    postMessage({ reason: String(error) });
  }
});
