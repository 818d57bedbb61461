// Gives tests that draw parts of the live page what those need of a browser. A whole simulated browser would also
// replace the network of the test process, through which the page's requests go. Import this before everything else.
import { Window } from 'happy-dom';
import { waitForViews } from './viewTests';

const window = new Window({ url: 'http://localhost' });
const names = [
  ...(['document', 'Element', 'HTMLElement', 'SVGElement', 'Node', 'ShadowRoot'] as const),
  ...(['UIEvent', 'ResizeObserver', 'getComputedStyle'] as const),
] as const;
Object.assign(globalThis, Object.fromEntries(names.map((name) => [name, window[name]])), { window });
// Newer versions of Node.js have one of their own.
if (!('navigator' in globalThis)) Object.assign(globalThis, { navigator: window.navigator });

// No video plays here, so none ever shows a frame.
Object.assign(window.HTMLVideoElement.prototype, {
  requestVideoFrameCallback: () => 0,
  getVideoPlaybackQuality: () => ({ totalVideoFrames: 0 }),
});

// There was no document yet when the test file was prepared.
await waitForViews();
