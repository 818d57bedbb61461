import { relative, sep } from 'node:path';
import { parseAst } from 'vite';

/** The name of the source tree's root folder in the log, as in the page's `LOG_CONFIG`. */
export const SOURCE_ROOT = 'vesko-monorepo';

/** How the names of the variables begin that the build writes into a page. All settings of the log are among them. */
export const PAGE_VARIABLES = ['VITE_', 'LOG_', 'PERSIST_FLUSH_', 'BROWSER_LOG_'];

const LOGGERS = ['logger', 'businessLogger', 'reportLogger', 'httpTraceLogger', 'AppLogger'];
const LEVELS = ['trace', 'debug', 'info', 'warn', 'error', 'fatal', 'mark'];
const SOURCE_FILE = /^[^?]*\.tsx?$/;

/**
 * Adds to each call of a logger the file and line that it stands in. Without this, every line of the log would name a
 * place in the bundle.
 */
export const markLogCalls = (projectRoot) => ({
  name: 'mark-log-calls',
  apply: 'build',
  // This comes before all other steps, while the lines are still those of the source.
  enforce: 'pre',
  transform(code, id) {
    if (!SOURCE_FILE.test(id) || !LOGGERS.some((name) => code.includes(name))) return undefined;
    const path = relative(projectRoot, id).split(sep).join('/');
    return { code: withSourceMarkers(code, `${SOURCE_ROOT}/${path}`), map: null };
  },
});

/**
 * The code with a marker in each call of a logger. The marker is the third argument; where a call has only a message,
 * `undefined` fills the second place.
 */
export function withSourceMarkers(code, path) {
  const insertions = [];
  function visit(node) {
    if (node.type === 'CallExpression' && isLoggerMethod(node.callee)) mark(node);
    for (const value of Object.values(node)) if (value && typeof value === 'object') visit(value);
  }
  function mark({ start, arguments: [message, detail] }) {
    if (!message || message.type === 'SpreadElement' || detail?.type === 'SpreadElement') return;
    const line = code.slice(0, start).split('\n').length;
    const marker = `{ __source: ${JSON.stringify(`${path}:${line}`)} }`;
    insertions.push({ at: (detail ?? message).end, text: detail ? `, ${marker}` : `, undefined, ${marker}` });
  }

  visit(parseAst(code, { lang: path.endsWith('x') ? 'tsx' : 'ts' }));
  // The markers go in from the end, so that the places before them stay true.
  return insertions
    .sort((a, b) => b.at - a.at)
    .reduce((text, { at, text: added }) => text.slice(0, at) + added + text.slice(at), code);
}

function isLoggerMethod({ type, object, property, computed }) {
  if (type !== 'MemberExpression') return false;
  const name = object.type === 'MemberExpression' ? object.property.name : object.name;
  return LOGGERS.includes(name) && (computed || LEVELS.includes(property.name));
}
