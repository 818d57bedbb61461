import { DIALOG_BACKGROUND } from '../dialogs/dialogDocuments';
import { getDialogTexts } from '../dialogs/dialogTexts';
import { JUST_LEFT, TAB_PATH, TAKE_OVER } from './tabScript';

const toDocument = (title: string, text: string, rest: string) => `<!doctype html><meta charset="utf-8">
  <title>${title}</title>
  <style>
    html { background: ${DIALOG_BACKGROUND}; }
    body { margin: 0; height: 100vh; display: grid; place-content: center; justify-items: center; gap: 16px; padding: 24px;
      box-sizing: border-box; color: #e8eaed; font: 14px/1.6 system-ui, sans-serif; text-align: center; }
    h1, p { margin: 0; max-width: 480px; }
    p.last { color: #ffa800; white-space: pre-line; overflow-wrap: anywhere; }
    h1 { font-size: 18px; }
    [hidden] { display: none !important; }
    button { height: 40px; padding: 0 24px; border: 0; border-radius: 6px; background: #1a91fa; color: #fff; font: inherit; }
  </style>
  <h1>${title}</h1><p>${text}</p>${rest}`;

/**
 * The page of a tab while another document shows the console. In a reload that is the last one of the same tab: the
 * browser keeps it until this page is there, and then the console comes back at once.
 */
export function describeOtherTab(line: string): string {
  const { openElsewhere, elsewhereLoses, useHere } = getDialogTexts();
  return toDocument(
    openElsewhere,
    elsewhereLoses,
    `<button>${useHere}</button>
    <script>
      document.body.hidden = true;
      const show = () => { document.body.hidden = false; };
      fetch('${line + JUST_LEFT}').then(({ ok }) => ok ? location.reload() : show(), show);
      document.querySelector('button').onclick = () => {
        const { pathname, search, hash } = location;
        location.replace(pathname + search + (search ? '&' : '?') + '${TAKE_OVER}' + hash);
      };
    </script>`,
  );
}

/**
 * The page of a tab after the end of the console. It waits until the next one has a window: while the old one is still
 * ending, a new load could come too late for it, and the browser's own error page asks for nothing. A last message, such
 * as that of a lost file, stays until the operator has read it.
 */
export function describeEnd(): string {
  const { ended, opensAgain, ok } = getDialogTexts();
  const script = `
    const [message, button] = document.querySelectorAll('.last');
    button.onclick = () => { message.hidden = button.hidden = true; };
    async function ask() {
      const reply = await fetch('${TAB_PATH}');
      const text = decodeURIComponent(await reply.text());
      if (text && text !== message.textContent) {
        message.textContent = text;
        message.hidden = button.hidden = false;
      }
      if (reply.ok && message.hidden) location.reload();
    }
    setInterval(() => ask().catch(() => {}), 1000);`;
  const last = `<p class="last" role="alert" hidden></p><button class="last" hidden>${ok}</button>`;
  return toDocument(ended, opensAgain, `${last}<script>${script}</script>`);
}
