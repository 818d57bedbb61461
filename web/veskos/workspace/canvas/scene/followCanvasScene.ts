import type { Size } from '../../../../common/geometry/shapes';
import { stopAll } from '../../../foundation/utils/stopAll';
import { buildCanvasScene, buildViewWindows } from './buildCanvasScene';
import { readCanvasInput, watchLayerInput, watchWindowInput } from './canvasInput';
import type { CanvasScene, ViewWindow } from './canvasScene';
import { followViewScreens } from './screenPaging';

/**
 * Follows all that the canvas shows. The scene is built only when it is asked for, so a burst of reports costs one
 * build.
 */
export function followCanvasScene(onChange: () => void) {
  let windows: readonly ViewWindow[] = [];
  let scene: CanvasScene = [];
  let stale: 'windows' | 'layers' | undefined = 'windows';
  let lastView: Size | undefined;

  const stop = stopAll(
    followViewScreens(),
    watchWindowInput(() => {
      stale = 'windows';
      onChange();
    }),
    watchLayerInput(() => {
      stale ??= 'layers';
      onChange();
    }),
  );

  /** Gives the scene. `view` is the room that the screens are laid out for. */
  function read(view: Size) {
    if (view !== lastView) stale = 'windows';
    lastView = view;
    if (stale) {
      const input = readCanvasInput();
      if (stale === 'windows') windows = buildViewWindows(input, view, windows);
      scene = buildCanvasScene(windows, input, scene);
      stale = undefined;
    }
    return { windows, scene };
  }

  return { read, stop };
}
