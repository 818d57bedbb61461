import { createStore } from 'zustand/vanilla';

export type ToastKind = 'info' | 'success' | 'warning' | 'error';

export interface Toast {
  kind: ToastKind;
  text: string;
}

/**
 * The messages that are shown. The newest replaces the one before it, so that they never pile up over the picture. Only
 * the newest alarm stays: one fault can be followed by many complaints of less weight.
 */
export const toastStore = createStore<{ newest?: Toast; alarm?: Toast }>(() => ({}));

const show = (kind: ToastKind) => (text: string) => toastStore.setState({ newest: { kind, text } });

function showAlarm(text: string): void {
  const alarm: Toast = { kind: 'error', text };
  toastStore.setState({ newest: alarm, alarm });
}

function withdraw(text: string): void {
  toastStore.setState((state) => (state.newest?.text.endsWith(text) ? { newest: undefined } : state));
}

export const toast = {
  info: show('info'),
  success: show('success'),
  warning: show('warning'),
  error: show('error'),
  /** Shows what the operator must not miss, such as a doubt about what is on air. */
  alarm: showAlarm,
  /** Takes back the newest message if it ends with this text, as when what it asks for has been done. */
  withdraw,
};
