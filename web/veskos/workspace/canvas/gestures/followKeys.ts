import type { Point } from '../../../../common/geometry/shapes';
import { readArrowStep } from '../../../../kit/gestures/arrowSteps';
import { isKeyTaken } from '../../../foundation/ui/useShortcuts';
import type { WindowKey } from '../scene/canvasScene';
import type { CanvasView } from '../view/CanvasView';
import { editTexts, isTextSelection } from './editTexts';
import { editWindows, isSameSelection, type WindowEdit } from './editWindows';
import { moveWindows } from './moveWindows';
import { selectNeighbour } from './selectOnCanvas';

/**
 * Follows the keys of the canvas. The arrows move the selection by a pixel, or by ten with Shift; all that a held key
 * does is one edit. Page up and down go through the layers. The element must have the focus: elsewhere these keys
 * scroll and choose.
 */
export function followKeys(element: HTMLElement, view: CanvasView): () => void {
  const ending = new AbortController();
  const { signal } = ending;
  let held: { key: string; window: WindowKey; edit: WindowEdit; layers: WindowEdit['layers'] } | undefined;

  function end(phase: 'stop' | 'cancel'): void {
    held?.edit.end(phase);
    held = undefined;
  }

  function begin(key: string): void {
    const scene = view.read().find(({ selected }) => selected.length > 0);
    const edit = scene && (isTextSelection(scene) ? editTexts(scene) : editWindows(scene));
    held = edit && { key, window: scene.window, edit, layers: edit.layers };
  }

  function nudge({ key, repeat }: KeyboardEvent, by: Point): void {
    if (!held && !repeat) begin(key);
    if (!held) return;
    const scene = view.find(held.window);
    if (!isSameSelection(scene, held.edit)) {
      end('stop');
      return;
    }
    const around = { bounds: scene.window.bounds, snapTargets: [], snapReach: 0 };
    const { data } = moveWindows(held.layers, by, around);
    held = { ...held, key, layers: held.layers.map((layer, at) => ({ ...layer, ...data[at] })) };
    held.edit.move(data);
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (event.key === 'Escape') end('cancel');
    if (event.ctrlKey || event.metaKey || event.altKey || isKeyTaken(event)) return;
    const step = readArrowStep(event);
    if (step) nudge(event, step);
    else if (event.key === 'PageUp' || event.key === 'PageDown') selectNeighbour(view, event.key === 'PageUp' ? 1 : -1);
    else return;
    event.preventDefault();
  }

  element.addEventListener('keydown', onKeyDown, { signal });
  element.addEventListener('keyup', ({ key }) => key === held?.key && end('stop'), { signal });
  // Without the focus, the release of the key would not be heard.
  element.addEventListener('blur', () => end('stop'), { signal });
  element.addEventListener('pointerdown', () => end('stop'), { signal, capture: true });
  return () => {
    end('stop');
    ending.abort();
  };
}
