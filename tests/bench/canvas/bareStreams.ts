// The yardstick for live pictures: the same streams, decoded and shown nowhere.
import { FlvEchoPlayer } from '../../../web/kit/video/FlvEchoPlayer';

declare global {
  interface Window {
    /** Decodes the streams, and gives the function that ends this. */
    playBareStreams(urls: string[]): () => void;
  }
}

window.playBareStreams = (urls) => {
  const players = urls.map((url) => new FlvEchoPlayer(url, () => {}, console));
  return () => players.forEach((player) => void player.destroy());
};
