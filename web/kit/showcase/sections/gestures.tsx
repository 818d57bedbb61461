import { useState } from 'react';
import { beginDrag, DropTarget, SwipeLayer } from '../../controls/smallControls';
import { useTouchGesture } from '../../gestures/useTouchGesture';
import { Shelf, Specimen, useReports } from '../Specimen';

const FADERS = ['free fader', 'locked fader', 'spare fader'];

export default function Gestures() {
  const [report, reports] = useReports();
  const [position, setPosition] = useState<{ x: number; y: number }>();
  const [boxStyle, setBoxStyle] = useState<{ borderColor: string }>();
  const [hovered, setHovered] = useState<Record<string, boolean>>({});
  const [swipe, setSwipe] = useState('Swipe here with a finger');
  const [zoom, setZoom] = useState(1);
  const touch = useTouchGesture();
  const handlers = { onDragMove: setPosition, onDragEnd: () => setPosition(undefined) };

  return (
    <Shelf title="Drag and swipe">
      <Specimen label="drag me" widthPx={120}>
        <div
          className="kit-tile"
          style={{ touchAction: 'none', cursor: 'grab', background: 'var(--button)' }}
          onPointerDown={(event) => beginDrag(event.nativeEvent, { type: 'function', source: 'Opacity' }, handlers)}
        >
          Opacity
        </div>
      </Specimen>
      {FADERS.map((fader) => (
        <Specimen key={fader} label={fader} widthPx={120}>
          <DropTarget
            type="function"
            target={fader}
            canDrop={(_source: string, target) => target !== 'locked fader'}
            onDrop={(source, target) => report(`${source} on ${target}`)}
            onHover={(isOver) => setHovered((others) => ({ ...others, [fader]: isOver }))}
            setDragBoxStyle={setBoxStyle}
          >
            <div className="kit-tile" style={{ background: hovered[fader] ? 'var(--hover)' : undefined }} />
          </DropTarget>
        </Specimen>
      ))}
      <Specimen label="swipe" widthPx={280}>
        <SwipeLayer onHorizontal={() => setSwipe('horizontal')} onVertical={() => setSwipe('vertical')}>
          <div className="kit-tile">{swipe}</div>
        </SwipeLayer>
      </Specimen>
      <Specimen label="pinch" widthPx={280}>
        <div
          className="kit-tile"
          style={{ touchAction: 'none' }}
          onTouchStart={(event) => touch.onTouchStart(event)}
          onTouchMove={(event) => touch.onTouchMove(event, (pinch) => setZoom(pinch.zoom || 1))}
          onTouchEnd={(event) => touch.onTouchEnd(event)}
          onTouchCancel={(event) => touch.onTouchCancel(event)}
        >
          Pinch here with two fingers: {zoom.toFixed(2)}
        </div>
      </Specimen>
      <Specimen label="drops">{reports}</Specimen>
      {position && <div className="kit-drag-box" style={{ left: position.x, top: position.y, ...boxStyle }} />}
    </Shelf>
  );
}
