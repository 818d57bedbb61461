import { message } from 'antd';
import { useEffect } from 'react';
import { toastStore } from '../stores/toast';
import './toast.css';

/** Inside the top bar. */
const TOP_PX = 4;
/** An operator who looks at the stage needs longer to notice that something went wrong. */
const SECONDS_SHOWN = { info: 3, success: 3, warning: 6, error: 6 };

/** Shows the page's messages, one at a time. */
export function ToastHost() {
  const [messages, holder] = message.useMessage({ top: TOP_PX, maxCount: 1 });
  useEffect(
    () =>
      toastStore.subscribe(({ newest }) => {
        if (newest) messages.open({ type: newest.kind, content: newest.text, duration: SECONDS_SHOWN[newest.kind] });
      }),
    [messages],
  );
  return holder;
}
