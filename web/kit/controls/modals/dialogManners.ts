/** The manners of a question, which needs one of its own buttons: Escape is no answer, and the focus stays inside. */
export const DIALOG_MANNERS = {
  width: 400,
  centered: true,
  keyboard: false,
  footer: null,
  focusable: { trap: true },
} as const;
