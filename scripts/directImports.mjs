import { readFileSync } from 'node:fs';
import { parseAst } from 'vite';

const SOURCE_FILE = /^[^?]*\/web\/[^?]*\.tsx?$/;
/** The files that only pass on what others export: those of the kit, and that of the control library. */
const COLLECTION = /\/(web\/kit\/.+\/index\.ts|antd\/es\/index\.js)$/;

/**
 * Has every import from a collection of controls name the file that the control is in. A collection holds its parts
 * together, so the console would load all controls of all pages before its first view.
 *
 * @returns {import('vite').Plugin}
 */
export function directImports() {
  const collections = new Map();

  function readCollection(file) {
    if (!collections.has(file)) collections.set(file, listPassedOn(readFileSync(file, 'utf8')));
    return collections.get(file);
  }

  return {
    name: 'direct-imports',
    apply: 'build',
    // While the types, which need no import, can still be told from the rest.
    enforce: 'pre',
    async transform(code, id) {
      if (!SOURCE_FILE.test(id)) return undefined;
      const locate = async (source, importer) => (await this.resolve(source, importer))?.id ?? source;

      /** Follows a name through the collections to the file that it comes from. */
      async function findOrigin(file, name) {
        const origin = COLLECTION.test(file) ? readCollection(file).get(name) : undefined;
        return origin ? findOrigin(await locate(origin.source, file), origin.name) : { file, name };
      }

      const changes = [];
      for (const { start, end, source, names } of listNamed(code, id)) {
        const file = await locate(source, id);
        if (!COLLECTION.test(file)) continue;
        const lines = names.map(async ({ verb, from, to }) => {
          const origin = await findOrigin(file, from);
          return `${verb} { ${origin.name} as ${to} } from ${JSON.stringify(origin.file)};`;
        });
        // The lines below keep their numbers.
        const lineEnds = code.slice(start, end).replace(/[^\n]/g, '');
        changes.push({ start, end, text: (await Promise.all(lines)).join(' ') + lineEnds });
      }
      if (changes.length === 0) return undefined;
      // From the end, so that the places before it stay true.
      const changed = changes.reduceRight(
        (all, { start, end, text }) => all.slice(0, start) + text + all.slice(end),
        code,
      );
      return { code: changed, map: null };
    },
  };
}

/** The imports by name, and the exports of what other files have, without the types. */
function listNamed(code, path) {
  return parseAst(code, { lang: path.endsWith('x') ? 'tsx' : 'ts' }).body.flatMap((node) => {
    const { type, start, end, source, specifiers = [] } = node;
    const isImport = type === 'ImportDeclaration';
    if (!source || (!isImport && type !== 'ExportNamedDeclaration')) return [];
    const isValue = ({ importKind, exportKind }) => importKind !== 'type' && exportKind !== 'type';
    // A collection that is imported as a whole stays as it is.
    if (!isValue(node) || specifiers.some((one) => /Namespace|Default/.test(one.type))) return [];

    const names = specifiers
      .filter(isValue)
      .map(({ imported, local, exported }) =>
        isImport
          ? { verb: 'import', from: imported.name, to: local.name }
          : { verb: 'export', from: local.name, to: exported.name },
      );
    return { start, end, source: source.value, names };
  });
}

const listPassedOn = (code) =>
  new Map(
    listNamed(code, '.ts').flatMap(({ source, names }) =>
      names.flatMap(({ verb, from, to }) => (verb === 'export' ? [[to, { source, name: from }]] : [])),
    ),
  );
