// The thread in which `renderAside` has one picture drawn anew.
import { type PictureCut, renderPicture } from './renderPicture';

addEventListener('message', async ({ data: { file, cut } }: MessageEvent<{ file: Blob; cut: PictureCut }>) => {
  try {
    postMessage({ drawn: await renderPicture(file, cut) });
  } catch (error) {
    postMessage({ reason: String(error) });
  }
});
