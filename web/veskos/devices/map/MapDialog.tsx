/*
 * Shows a map that runs in a sandboxed frame and talks to it by messages alone. The frame reports
 * that it is ready, has failed, has found nothing or has a new spot, and the dialog turns this
 * into a state and a line of text. In the other direction it sends the trimmed search words.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../kit/controls/modals';
import { KitInput } from '../../../kit/controls/textInputs';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { buildMapDocument, type MapService } from './mapService';
import './map.css';

/** A message of the frame about its map. */
type FromMap = { kind: 'ready' | 'failed' | 'nothingFound' } | { kind: 'spot'; latitude: number; longitude: number };

/**
 * Each state names its text here, and the type of the state is derived from these keys, so a new
 * state starts with an entry in this table.
 */
const STATE_TEXTS = {
  loading: 'device-map-loading',
  failed: 'device-map-failed',
  nothingFound: 'device-map-nothing-found',
  ready: 'device-map-hint',
} satisfies Record<string, MessageId>;

/** The dialog with a map and a pin that the operator moves. It shows the coordinates, and keeps nothing. */
export function MapDialog({ service, onClose }: { service: MapService; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const frame = useRef<HTMLIFrameElement>(null);
  const [state, setState] = useState<keyof typeof STATE_TEXTS>('loading');
  const [spot, setSpot] = useState<string>();
  const [place, setPlace] = useState('');
  // A different text in srcDoc loads the frame again and loses the pin, so it depends on the
  // service alone.
  const source = useMemo(() => buildMapDocument(service), [service]);

  useEffect(() => {
    function onMessage({ source: sender, data }: MessageEvent<FromMap>): void {
      // Any window may post to this one. The sandboxed frame has an opaque origin, so the sender
      // is recognised by its window instead.
      if (!sender || sender !== frame.current?.contentWindow) return;
      // Latitude 30.5 and longitude 110 are shown as 30.500000, 110.000000.
      if (data.kind === 'spot') setSpot(`${Number(data.latitude).toFixed(6)}, ${Number(data.longitude).toFixed(6)}`);
      // A spot also leads to ready, which clears an earlier message that nothing was found.
      setState(data.kind === 'failed' || data.kind === 'nothingFound' ? data.kind : 'ready');
    }
    window.addEventListener('message', onMessage);
    return () => window.removeEventListener('message', onMessage);
  }, []);

  // The message goes to any origin, since the frame has none by which it could be addressed.
  const search = () => place.trim() && frame.current?.contentWindow?.postMessage({ search: place.trim() }, '*');
  // A search without a hit leaves the field usable, so that the operator can try other words.
  const isUsable = state !== 'loading' && state !== 'failed';
  const label = formatMessage({ id: 'device-upgrade-map' });
  return (
    <KitModal open centered width={960} className="device-map" title={label} footer={null} onCancel={onClose}>
      <div className="search">
        <KitInput
          aria-label={formatMessage({ id: 'device-map-search' })}
          placeholder={formatMessage({ id: 'device-map-search' })}
          value={place}
          disabled={!isUsable}
          onChange={({ target }) => setPlace(target.value)}
          onPressEnter={search}
        />
        <KitButton disabled={!isUsable} onClick={search}>
          {formatMessage({ id: 'device-map-search' })}
        </KitButton>
      </div>
      <iframe ref={frame} sandbox="allow-scripts" referrerPolicy="no-referrer" title={label} srcDoc={source} />
      <p role="status" className={state === 'failed' ? 'failed' : 'quiet'}>
        {spot && state === 'ready' ? spot : formatMessage({ id: STATE_TEXTS[state] })}
      </p>
    </KitModal>
  );
}
