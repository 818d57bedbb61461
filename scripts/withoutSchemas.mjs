import { parseAst } from 'vite';

const ENDPOINT_FILE = /\/api\/contract\/(?!records\/)[^?]*\.ts$/;

/**
 * Leaves the schemas of queries and bodies out of the endpoint table that pages and their threads load. Only the simulator
 * checks requests by them; whoever sends one only asks whether there is a query.
 *
 * @returns {import('vite').Plugin}
 */
export const withoutSchemas = () => ({
  name: 'without-schemas',
  apply: 'build',
  // While the lines are still those of the source.
  enforce: 'pre',
  transform(code, id) {
    if (!ENDPOINT_FILE.test(id)) return undefined;
    const schemas = listSchemas(parseAst(code, { lang: 'ts' }));
    // From the end, so that the places before stay true.
    const changed = schemas.reduceRight((text, { start, end }) => {
      const lineEnds = text.slice(start, end).replace(/[^\n]/g, '');
      return `${text.slice(0, start)}true${lineEnds}${text.slice(end)}`;
    }, code);
    return { code: changed, map: null };
  },
});

function listSchemas(node) {
  if (!node || typeof node !== 'object') return [];
  const isSchema = node.type === 'Property' && !node.shorthand && ['query', 'body'].includes(node.key.name);
  return isSchema ? [node.value] : Object.values(node).flatMap(listSchemas);
}
