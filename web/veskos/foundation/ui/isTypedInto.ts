/** What the field held when it got the focus. */
let textBefore: string | undefined; // @owner page

/** The field that has the focus and another text since. */
let typedInto: EventTarget | undefined; // @owner page

const readText = ({ target }: Event) => (target instanceof HTMLInputElement ? target.value : undefined);

globalThis.window?.addEventListener(
  'focusin',
  (event) => {
    textBefore = readText(event);
    typedInto = undefined;
  },
  true,
);

globalThis.window?.addEventListener(
  'input',
  (event) => {
    typedInto = readText(event) === textBefore ? undefined : (event.target ?? undefined);
  },
  true,
);

/** Whether a field holds what is being typed, and not yet taken back there. */
export const isTypedInto = (field: HTMLInputElement) => field === typedInto;
