/** A question is answered with one of its own buttons: a stray Escape is no answer, and the focus stays inside. */
export const DIALOG_MANNERS = {
  width: 400,
  centered: true,
  keyboard: false,
  footer: null,
  focusable: { trap: true },
} as const;
