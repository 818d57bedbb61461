import { useEffect, useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { PickPicture } from '../../layers/attributes/pickKeyColour';
import { SourcePicture } from './SourcePicture';
import './keyColourPicker.css';

interface KeyColourPickerProps {
  /** The picture to pick from, unless there is none now. */
  picture: PickPicture | undefined;
  /** Why no colour can be picked now. */
  obstacle?: MessageId;
  /** Whether there is a key. Without one there is no colour to pick. */
  isKeyed: boolean;
  /**
   * Tells the device that the pick begins. From then until `onEnd` it shows its cursor in the picture. `stop` ends the
   * pick from outside.
   */
  onBegin(stop: () => void): void;
  /**
   * Picks the colour at a point. False when none was taken, and the operator can then choose another point. The signal
   * comes when the pick has ended or another point was chosen: an answer after that changes nothing.
   */
  onPick(point: { x: number; y: number }, signal: AbortSignal): Promise<boolean>;
  onCancel(): void;
  /** Tells the device that the pick is over, also when the picker or the page goes. */
  onEnd(): void;
}

/** Lets the operator pick the colour of a key in the picture of its source. */
export function KeyColourPicker(props: KeyColourPickerProps) {
  const { picture, obstacle, isKeyed, onBegin, onPick, onCancel } = props;
  const formatMessage = useFormatMessage();
  const [isPicking, setPicking] = useState(false);
  const isDisabled = obstacle !== undefined || !isKeyed;
  const latest = useRef(props);
  latest.current = props;
  const asked = useRef<AbortController>(undefined);

  useEffect(() => {
    if (!isPicking) return undefined;
    const end = () => latest.current.onEnd();
    window.addEventListener('pagehide', end);
    return () => {
      window.removeEventListener('pagehide', end);
      asked.current?.abort();
      end();
    };
  }, [isPicking]);

  if (isPicking && isDisabled) setPicking(false);

  function toggle(): void {
    setPicking(!isPicking);
    if (isPicking) onCancel();
    else onBegin(() => setPicking(false));
  }

  async function pick(point: { x: number; y: number }): Promise<void> {
    asked.current?.abort();
    asked.current = new AbortController();
    const { signal } = asked.current;
    // A colour may be taken after the next click. The picker then waits for the one that was clicked last.
    if ((await onPick(point, signal)) && !signal.aborted) setPicking(false);
  }

  return (
    <div className="key-picker" title={obstacle && formatMessage({ id: obstacle })}>
      {picture && <SourceView picture={picture} onPick={isPicking ? pick : undefined} />}
      <KitButton size="small" type={isPicking ? 'primary' : 'default'} disabled={isDisabled} onClick={toggle}>
        {formatMessage({ id: isPicking ? 'device-attribute-cancelPickup' : 'device-attribute-pickup' })}
      </KitButton>
    </div>
  );
}

interface SourceViewProps {
  picture: PickPicture;
  /** Takes a click while the operator picks. The point is the pixel of the whole input that lies under the pointer. */
  onPick?(point: { x: number; y: number }): void;
}

/** The live picture of a source. A crop is a part of its input's picture, which is drawn larger than the view. */
function SourceView({ picture: { sn, source, whole, area }, onPick }: SourceViewProps) {
  const formatMessage = useFormatMessage();
  const share = (part: number, of: number) => `${(100 * part) / of}%`;
  return (
    <button
      type="button"
      className="source-view"
      data-picking={Boolean(onPick)}
      aria-label={formatMessage({ id: 'layer-keying-picture' })}
      disabled={!onPick}
      style={{ aspectRatio: area.width / area.height }}
      onClick={({ clientX, clientY, currentTarget }) => {
        const box = currentTarget.getBoundingClientRect();
        onPick?.({
          x: Math.floor(area.x + ((clientX - box.left) / box.width) * area.width),
          y: Math.floor(area.y + ((clientY - box.top) / box.height) * area.height),
        });
      }}
    >
      <span
        style={{
          left: share(-area.x, area.width),
          top: share(-area.y, area.height),
          width: share(whole.width, area.width),
          height: share(whole.height, area.height),
        }}
      >
        <SourcePicture sn={sn} {...source} />
      </span>
    </button>
  );
}
