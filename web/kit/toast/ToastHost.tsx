import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { KitIcon } from '../controls/iconFont';
import { type Toast, toastStore } from './toast';
import './toast.css';

/** An operator who looks at the stage needs longer to notice that something went wrong. */
const KINDS = {
  info: { shownMs: 3000, icon: 'icon-Info' },
  success: { shownMs: 3000, icon: 'icon-checkbox-circle-line' },
  warning: { shownMs: 6000, icon: 'icon-Warning1' },
  error: { shownMs: 6000, icon: 'icon-close-circle-fill' },
} as const;

/** Shows the page's newest message. Its end depends on no animation, which a busy page may never finish. */
export function ToastHost() {
  const newest = useStore(toastStore, (state) => state.newest);
  const [expired, setExpired] = useState<Toast>();
  useEffect(() => {
    const timer = newest && setTimeout(() => setExpired(newest), KINDS[newest.kind].shownMs);
    return () => clearTimeout(timer);
  }, [newest]);

  if (!newest || newest === expired) return null;
  return (
    <p className="toast" role="alert" data-kind={newest.kind}>
      <KitIcon type={KINDS[newest.kind].icon} />
      {newest.text}
    </p>
  );
}
