import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';

const FOLDER = 'web/veskos/entry';

/** The index documents of the windows beside the main one, each in a folder of its own. */
export const listEntryPages = (projectRoot) =>
  readdirSync(join(projectRoot, FOLDER))
    .map((name) => join(projectRoot, FOLDER, name, 'index.html'))
    .filter((file) => existsSync(file));

/**
 * Lets the development server find these pages as the page server does, by the name of their folder.
 *
 * @returns {import('vite').Plugin}
 */
export const entryPages = (projectRoot) => ({
  name: 'entry-pages',
  configureServer(server) {
    server.middlewares.use((request, _, next) => {
      const [, name, query = ''] = /^\/entry\/([\w-]+)[\w/-]*(\?.*)?$/.exec(request.url ?? '') ?? [];
      if (name && existsSync(join(projectRoot, FOLDER, name, 'index.html'))) {
        request.url = `/entry/${name}/index.html${query}`;
      }
      next();
    });
  },
});
