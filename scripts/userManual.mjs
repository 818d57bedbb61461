import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Marked } from 'marked';

const MODULE = 'virtual:user-manual';
/** The texts of the manual by their languages. */
const TEXTS = { 'en-US': 'manual.md', 'zh-CN': 'manual.zh-CN.md', 'zh-TW': 'manual.zh-TW.md' };

/** Turns a text of the manual into HTML. A link to another document, which the window does not have, becomes plain text. */
function render(markdown) {
  const marked = new Marked({
    renderer: {
      link({ href, tokens }) {
        const text = this.parser.parseInline(tokens);
        if (href.startsWith('#')) return `<a href="${href}">${text}</a>`;
        return /^https?:/.test(href) ? `<a href="${href}" target="_blank" rel="noreferrer">${text}</a>` : text;
      },
      // Links within the text find a heading by its words, as on sites that show such texts.
      heading: ({ depth, text }) => `<h${depth} id="${text.toLowerCase().replaceAll(' ', '-')}">${text}</h${depth}>`,
    },
  });
  return marked.parse(markdown);
}

/** @returns {import('vite').Plugin} */
export const userManual = (projectRoot) => ({
  name: 'user-manual',
  resolveId: (id) => (id === MODULE ? `\0${MODULE}` : undefined),
  load(id) {
    if (id !== `\0${MODULE}`) return undefined;
    const texts = Object.entries(TEXTS).map(([locale, file]) => {
      const source = join(projectRoot, 'docs', file);
      this.addWatchFile(source);
      return [locale, render(readFileSync(source, 'utf8'))];
    });
    const all = JSON.stringify(Object.fromEntries(texts));
    const pictures = [...new Set(all.match(/pictures\/[\w-]+\.webp/g))];
    const imports = pictures.map(
      (path, index) => `import p${index} from ${JSON.stringify(join(projectRoot, 'docs', path))};`,
    );
    const addresses = `{${pictures.map((path, index) => `${JSON.stringify(path)}: p${index}`)}}`;
    return `${imports.join('\n')}
      const addresses = ${addresses};
      const place = (html) => html.replace(/pictures\\/[\\w-]+\\.webp/g, (path) => addresses[path]);
      export default Object.fromEntries(Object.entries(${all}).map(([locale, html]) => [locale, place(html)]));`;
  },
});
