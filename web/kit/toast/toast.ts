import { createStore } from 'zustand/vanilla';

export type ToastKind = 'info' | 'success' | 'warning' | 'error';

export interface Toast {
  kind: ToastKind;
  text: string;
}

/** The newest message. It replaces the one before it, so that messages never pile up over the picture. */
export const toastStore = createStore<{ newest?: Toast }>(() => ({}));

const show = (kind: ToastKind) => (text: string) => toastStore.setState({ newest: { kind, text } });

export const toast = { info: show('info'), success: show('success'), warning: show('warning'), error: show('error') };
