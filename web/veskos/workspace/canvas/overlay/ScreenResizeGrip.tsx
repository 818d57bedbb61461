import { type KeyboardEvent, type PointerEvent, useEffect, useRef } from 'react';
import { ZOOM_STEP } from '../../../../common/geometry/viewport';
import { trackPointerDrag } from '../../../../kit/gestures/trackPointerDrag';
import { colon } from '../../../foundation/messages/colon';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { saveScreenSizeMap, screenSizeMapAtom } from '../../../screens/canvas/screenSizeMap';
import type { ViewWindow } from '../scene/canvasScene';
import { toSizeFactor } from '../scene/layoutScreens';
import type { CanvasView } from '../view/CanvasView';

const KEY_STEPS: Readonly<Record<string, number | undefined>> = { ArrowRight: ZOOM_STEP, ArrowLeft: 1 / ZOOM_STEP };

/** Draws a screen larger or smaller than its neighbours. Nothing changes on the wall. */
export function ScreenResizeGrip({ window: { guid, name, frame }, view }: { window: ViewWindow; view: CanvasView }) {
  const formatMessage = useFormatMessage();
  const cancelDrag = useRef<() => void>(undefined);
  useEffect(() => () => cancelDrag.current?.(), []);

  const readFactor = () => toSizeFactor(screenSizeMapAtom.get().get(guid));
  const setFactor = (factor: number) =>
    screenSizeMapAtom.set(new Map(screenSizeMapAtom.get()).set(guid, toSizeFactor(factor)));

  function onPress(press: PointerEvent): void {
    if (press.button !== 0) return;
    const [factor, widthPx] = [readFactor(), frame.width * view.viewport.scale];
    let release: (() => void) | undefined;
    cancelDrag.current = trackPointerDrag(press, {
      onStart() {
        release = view.hold();
      },
      onMove: ({ clientX }) => setFactor(factor * (1 + (clientX - press.clientX) / widthPx)),
      onDrop() {
        saveScreenSizeMap();
        view.fitAll();
      },
      onCancel() {
        setFactor(factor);
        release?.();
      },
    });
  }

  function onKey(event: KeyboardEvent): void {
    const step = KEY_STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    setFactor(readFactor() * step);
    saveScreenSizeMap();
  }

  const label = `${name}${colon()}${formatMessage({ id: 'canvas-resize-screen' })}`;
  return (
    <button
      type="button"
      className="resize-grip"
      aria-label={label}
      title={label}
      onPointerDown={onPress}
      onKeyDown={onKey}
    />
  );
}
