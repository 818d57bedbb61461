import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** The columns of the page's texts. */
const LANGUAGES = ['en-US', 'zh-CN', 'zh-TW'];

/**
 * Writes each dictionary of `messages/languages/` out, without the other two. Whoever writes the texts has all
 * languages side by side, but a page needs only the one that it shows.
 *
 * @returns {import('vite').Plugin}
 */
export const oneLanguage = () => ({
  name: 'one-language',
  load(id) {
    const column = LANGUAGES.indexOf(id.match(/\/messages\/languages\/(.+)\.ts$/)?.[1]);
    if (column < 0) return undefined;

    const folder = join(dirname(id), '../texts');
    const dictionary = {};
    for (const name of readdirSync(folder)) {
      const file = join(folder, name);
      this.addWatchFile(file);
      for (const [key, texts] of Object.entries(JSON.parse(readFileSync(file, 'utf8')))) {
        if (texts[column] !== null) dictionary[key] = texts[column];
      }
    }
    return `export default JSON.parse(${JSON.stringify(JSON.stringify(dictionary))});`;
  },
});
