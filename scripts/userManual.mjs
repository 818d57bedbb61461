import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { Marked } from 'marked';

const MODULE = 'virtual:user-manual';
const PICTURE = /^[\w/-]+\.png$/;

const toAnchor = (path) => `picture-${basename(path, '.png')}`;

/**
 * Turns the project's README into the text of the user manual. A picture that it links to is shown at the end, and a
 * link to another document, which the manual does not have, becomes plain text.
 */
export function renderManual(markdown) {
  const linked = new Map();
  const marked = new Marked({
    renderer: {
      link({ href, tokens }) {
        const text = this.parser.parseInline(tokens);
        if (/^https?:/.test(href)) return `<a href="${href}" target="_blank" rel="noreferrer">${text}</a>`;
        if (!PICTURE.test(href)) return text;
        linked.set(href, text);
        return `<a href="#${toAnchor(href)}">${text}</a>`;
      },
    },
  });
  const body = marked.parse(markdown);
  const figures = [...linked].map(
    ([path, text]) =>
      `<figure id="${toAnchor(path)}"><figcaption>${text}</figcaption><img src="${path}" alt="${text}"></figure>`,
  );
  return body + figures.join('');
}

/** @returns {import('vite').Plugin} */
export const userManual = (projectRoot) => ({
  name: 'user-manual',
  resolveId: (id) => (id === MODULE ? `\0${MODULE}` : undefined),
  load(id) {
    if (id !== `\0${MODULE}`) return undefined;
    const source = join(projectRoot, 'README.md');
    this.addWatchFile(source);
    const html = renderManual(readFileSync(source, 'utf8'));
    const pictures = [...new Set([...html.matchAll(/ src="([\w/-]+\.png)"/g)].map(([, path]) => path))];
    const imports = pictures.map((path, index) => `import p${index} from ${JSON.stringify(join(projectRoot, path))};`);
    const texts = pictures.map(
      (path, index) => `.replaceAll(${JSON.stringify(` src="${path}"`)}, ' src="' + p${index} + '"')`,
    );
    return `${imports.join('\n')}\nexport default ${JSON.stringify(html)}${texts.join('')};`;
  },
});
