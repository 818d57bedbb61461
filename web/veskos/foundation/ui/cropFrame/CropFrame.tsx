import { type CSSProperties, type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import type { Rectangle, Size } from '../../../../common/geometry/shapes';
import { hostListDrags, trackListDrag } from '../../../../kit/gestures/trackListDrag';
import { type DragHandlers, trackPointerDrag } from '../../../../kit/gestures/trackPointerDrag';
import { useFormatMessage } from '../PageLanguage';
import { toPlaceStyle } from '../toPlaceStyle';
import { type CropEdge, moveCropFrame } from './moveCropFrame';
import './cropFrame.css';

const EDGES: readonly CropEdge[] = ['top', 'bottom', 'left', 'right'];

/** The colours of the frame. The operator chooses one that stands out from the picture. */
export const CROP_FRAME_COLOURS = [
  ...['#FF0000', '#FF9900', '#EAFF09', '#00C814'],
  ...['#00DFE6', '#003CFF', '#9000FF', '#FFFFFF'],
] as const;

interface CropFrameProps {
  /** The size of the whole picture. */
  picture: Size;
  /** The part that is kept, in pixels of the picture. */
  frame: Rectangle;
  /** The least length of the frame's sides. */
  least: number;
  isDisabled?: boolean;
  /** Gives false when the frame can no longer be moved, which ends the drag. */
  onMove(frame: Rectangle): boolean;
  onEnd(): void;
  onCancel(): void;
  /** The picture under the frame. */
  children: ReactNode;
}

/** A frame over a picture that marks the part which is kept. It is dragged as a whole or by its edges. */
export function CropFrame({ picture, frame, least, isDisabled, children, ...handlers }: CropFrameProps) {
  const formatMessage = useFormatMessage();
  const [colour, setColour] = useState<string>(CROP_FRAME_COLOURS[0]);
  const surface = useRef<HTMLDivElement>(null);
  const stop = useRef<() => void>(undefined);
  const latest = useRef(handlers);
  latest.current = handlers;
  useEffect(() => {
    const endHosting = hostListDrags(surface.current);
    return () => {
      stop.current?.();
      endHosting();
    };
  }, []);

  function drag(event: PointerEvent, edge?: CropEdge): void {
    // A press on an edge is none on the frame around it.
    event.stopPropagation();
    const press = event.nativeEvent;
    const width = surface.current?.clientWidth;
    if (isDisabled || !width || press.button !== 0) return;
    press.preventDefault();
    const scale = picture.width / width;
    const handlers: DragHandlers = {
      onMove({ clientX, clientY }) {
        const distance = { x: (clientX - press.clientX) * scale, y: (clientY - press.clientY) * scale };
        if (!latest.current.onMove(moveCropFrame(frame, edge, distance, picture, least))) stop.current?.();
      },
      onDrop: () => latest.current.onEnd(),
      onCancel: () => latest.current.onCancel(),
    };
    // A finger may mean to scroll the panel, in which the frame takes much room.
    const isFinger = press.pointerType === 'touch';
    stop.current = isFinger
      ? trackListDrag(press, handlers, { scrolls: 'vertical' })
      : trackPointerDrag(press, handlers, 1);
  }

  const style: CSSProperties & { '--frame': string } = {
    '--frame': colour,
    ...toPlaceStyle(frame, picture),
  };
  return (
    <div className="crop-frame" data-disabled={isDisabled}>
      <div ref={surface} className="picture" style={{ aspectRatio: picture.width / picture.height }}>
        {children}
        <div className="frame" style={style} onPointerDown={(event) => drag(event)}>
          {EDGES.map((edge) => (
            <span key={edge} data-edge={edge} onPointerDown={(event) => drag(event, edge)} />
          ))}
        </div>
      </div>
      <fieldset className="swatches" aria-label={formatMessage({ id: 'crop-frame-colour' })}>
        {CROP_FRAME_COLOURS.map((one) => (
          <button
            key={one}
            type="button"
            aria-label={one}
            aria-pressed={one === colour}
            style={{ background: one }}
            onClick={() => setColour(one)}
          />
        ))}
      </fieldset>
    </div>
  );
}
