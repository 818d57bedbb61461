import { useEffect, useState } from 'react';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { StartingOverlay } from './StartingOverlay';
import { type Probing, useAnsweringPage } from './useAnsweringPage';
import './companion.css';

/** How long a page may take to load. A plug-in that has just started may need a while for it. */
const LOADING_TIME_MS = 30_000;
const OF_PLUGIN: Probing = { tries: 30, pauseMs: 1000 };
const OF_SMALL_DESK: Probing = { tries: 15, pauseMs: 5000 };

interface EmbeddedPageProps {
  host: string;
  /** A number that loads the page anew when it changes. */
  timestamp: number | '';
  isSmallDesk?: boolean;
  title: string;
}

/**
 * The page of a companion plug-in, which its device or this computer serves. It may run its scripts, open windows and
 * hand out files, but it cannot lead the window around it to another address.
 */
export function EmbeddedPage({ host, timestamp, isSmallDesk = false, title }: EmbeddedPageProps) {
  const formatMessage = useFormatMessage();
  const address = `http://${host}:${ConfigManage.getCfg()?.companionPort ?? 8000}/connections?timestamp=${timestamp}`;
  const answer = useAnsweringPage(address, isSmallDesk ? OF_SMALL_DESK : OF_PLUGIN);
  const [loaded, setLoaded] = useState<string>();
  const isLate = useIsLate(address, answer === 'answering' || !isSmallDesk);

  const isLoaded = loaded === address;
  const hasFailed = answer === 'silent' || (isLate && !isLoaded);
  return (
    <div className="embedded-page">
      {answer === 'answering' && (
        <iframe
          key={address}
          src={address}
          title={title}
          sandbox="allow-scripts allow-same-origin allow-forms allow-modals allow-popups allow-downloads"
          onLoad={() => setLoaded(address)}
        />
      )}
      {hasFailed && <NoSelectionView icon="icon-Warning1" message={formatMessage({ id: 'companion-page-silent' })} />}
      {!isLoaded && !hasFailed && <StartingOverlay />}
    </div>
  );
}

/** Says whether the page should have been there by now. */
function useIsLate(address: string, isCounting: boolean): boolean {
  const [late, setLate] = useState<string>();
  useEffect(() => {
    if (!isCounting) return undefined;
    const timer = setTimeout(() => setLate(address), LOADING_TIME_MS);
    return () => clearTimeout(timer);
  }, [address, isCounting]);
  return late === address;
}
