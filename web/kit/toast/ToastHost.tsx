import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { KitIcon } from '../controls/iconFont';
import { type Toast, toastStore } from './toast';
import './toast.css';

/** How long messages are shown. An operator who looks at the stage needs longer to notice that something went wrong. */
const KINDS = {
  info: { shownMs: 3000, icon: 'icon-Info' },
  success: { shownMs: 3000, icon: 'icon-checkbox-circle-line' },
  warning: { shownMs: 6000, icon: 'icon-Warning1' },
  error: { shownMs: 6000, icon: 'icon-close-circle-fill' },
} as const;

/** Shows the page's newest message, below an alarm that has not had its time yet. */
export function ToastHost() {
  const alarm = useLiving(useStore(toastStore, (state) => state.alarm));
  const newest = useLiving(useStore(toastStore, (state) => state.newest));
  if (!alarm && !newest) return null;
  return (
    <div className="toasts">
      {alarm && <Message {...alarm} />}
      {newest && newest !== alarm && <Message {...newest} />}
    </div>
  );
}

/** Gives the message while it is to be seen. No animation decides its end, since a busy page may never finish one. */
function useLiving(toast: Toast | undefined): Toast | undefined {
  const [expired, setExpired] = useState<Toast>();
  useEffect(() => {
    const timer = toast && setTimeout(() => setExpired(toast), KINDS[toast.kind].shownMs);
    return () => clearTimeout(timer);
  }, [toast]);
  return toast === expired ? undefined : toast;
}

const Message = ({ kind, text }: Toast) => (
  <p className="toast" role="alert" data-kind={kind}>
    <KitIcon type={KINDS[kind].icon} />
    {text}
  </p>
);
