import { runnerImport } from 'vite';

/**
 * Writes each dictionary of a page's `messages/languages/` out, without the others. Whoever writes the texts has all
 * languages side by side, but a page needs only the one that it shows.
 *
 * @returns {import('vite').Plugin}
 */
export const oneLanguage = () => ({
  name: 'one-language',
  async load(id) {
    if (!/\/messages\/languages\/[^/]+\.ts$/.test(id)) return undefined;
    const { module, dependencies } = await runnerImport(id);
    for (const file of dependencies) this.addWatchFile(file);
    return `export default JSON.parse(${JSON.stringify(JSON.stringify(module.default))});`;
  },
});
