// The pages of the dialogs. They are fixed: their scripts fill in every text and every name, as text.

export const DIALOG_BACKGROUND = '#1b202b';

/**
 * Both dialog pages share this sheet, and its selectors are tied to what the scripts set: drawRow
 * gives rows their role, "folder", "name" and "fact", and select sets aria-selected. The list's
 * placeholder is read from data-empty, so it appears only while #entries has no child nodes at
 * all. The !important keeps hidden elements hidden even where another rule gives them a display
 * value.
 */
const STYLE = `
  * { box-sizing: border-box; }
  [hidden] { display: none !important; }
  html { color-scheme: dark; }
  body { margin: 0; height: 100vh; display: flex; flex-direction: column; background: ${DIALOG_BACKGROUND};
    color: #e8eaed; font: 13px system-ui, sans-serif; user-select: none; }
  button, input, select { height: 32px; padding: 0 12px; border: 1px solid #323b4b; border-radius: 6px;
    background: #29333f; color: inherit; font: inherit; }
  input { flex: 1; min-width: 0; background: #0e1117; }
  button:hover { background: #323b4b; }
  #accept { min-width: 88px; border-color: #1a91fa; background: #1a91fa; color: #fff; }
  :focus-visible { outline: 2px solid #1a91fa; outline-offset: 1px; }
  header, footer { display: flex; gap: 8px; padding: 12px; justify-content: flex-end; }
  main { flex: 1; min-height: 0; display: flex; border-block: 1px solid #323b4b; }
  nav { width: 152px; padding: 8px; overflow: auto; border-right: 1px solid #323b4b; }
  nav button { width: 100%; border: 0; background: none; text-align: left; }
  nav button, .name { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
  #entries { flex: 1; padding: 8px; overflow: auto; background: #0e1117; outline-offset: -2px; }
  #entries:empty::after { content: attr(data-empty); display: block; padding: 48px; color: #9aa3b2; text-align: center; }
  [role=option] { display: grid; grid-template-columns: 16px 1fr 80px 152px; gap: 8px; align-items: center;
    height: 32px; padding: 0 8px; border-radius: 6px; }
  [role=option]::before { content: ''; width: 10px; height: 13px; margin: auto; border: 1px solid #9aa3b2; border-radius: 2px; }
  [role=option].folder::before { width: 14px; height: 10px; border-color: #e8eaed; background: #9aa3b2; }
  [role=option]:hover { background: #1b202b; }
  [aria-selected=true], [aria-selected=true]:hover { background: #1a91fa55; }
  .fact { color: #9aa3b2; font-size: 11px; font-variant-numeric: tabular-nums; text-align: right; }
  #notice { margin: 12px 12px 0; color: #ffa800; overflow-wrap: anywhere; }
  #notice:empty { display: none; }
  #text { flex: 1; margin: 0; padding: 24px 24px 0; overflow: auto; line-height: 1.6; white-space: pre-wrap; user-select: text; }
  @media (pointer: coarse) { button, input, select, [role=option] { height: 44px; } }`;

/**
 * Encoding is needed because a bare # would end the document and begin a fragment: the colour
 * #1b202b travels as %231b202b. The body goes in as raw markup, so texts and file names must not
 * be passed here.
 */
const toAddress = (body: string) =>
  `data:text/html;charset=utf-8,${encodeURIComponent(`<!doctype html><title>\u200b</title><style>${STYLE}</style>${body}`)}`;

/**
 * runFileDialog looks these ids up without a null check. Keep #places empty, since a place is
 * revealed by its index among the children. The tabindex lets the list take focus and receive the
 * arrow keys.
 */
export const FILE_DIALOG_ADDRESS = toAddress(`
  <header><button id="up">↑</button><input id="folder" spellcheck="false"></header>
  <main><nav id="places"></nav><div id="entries" role="listbox" tabindex="0"></div></main>
  <p id="notice" role="alert"></p>
  <footer>
    <input id="name" spellcheck="false"><select id="filter"></select>
    <button id="cancel"></button><button id="accept"></button>
  </footer>`);

/**
 * runErrorBox skips an id it cannot find, so a renamed one would leave the box blank without an
 * error.
 */
export const ERROR_BOX_ADDRESS = toAddress(
  '<p id="text" role="alert"></p><footer><button id="accept"></button></footer>',
);
