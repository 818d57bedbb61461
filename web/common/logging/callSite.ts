import { readLogSourceRoot } from './readLogConfig';
import { remembered } from './remembered';

const POSITION = /^(.*?):(\d+)(?::\d+)?\)?$/;
const LOGGER_FOLDER = /(^|\/)(src|es)\/logger(\/|$)/i;
const ROOT_SEPARATOR = '::';
/** What can stand before the path in a line of a stack. The first form that fits counts. */
const PATH_FORMS = [/https?:\/\/[^/]*(.*)/, /file:\/\/([^)]*)/i, /-internal:\/\/(.*)/, /\(([^)]*)$/, /^(?:at )?(.*)/];

/**
 * The place of the code that called `boundary`, as "<path>:<line>". The stack is cut off at that function, because a
 * bundle has no folders by which to know the logger's own code.
 */
export function captureCallSite(
  root = readLogSourceRoot(),
  boundary: (...args: never[]) => unknown = captureCallSite,
): string | undefined {
  try {
    const trace = { stack: '' };
    Error.captureStackTrace(trace, boundary);
    return findCallSite(trace.stack, root);
  } catch {
    return undefined;
  }
}

export function findCallSite(stack: string, root: string): string | undefined {
  for (const line of stack.split('\n')) {
    const site = siteOfLine(root + ROOT_SEPARATOR + line.trim());
    if (site) return site;
  }
  return undefined;
}

/** Whether a path lies in the folder of a logger. Such lines of a stack name no caller. */
export const isLoggerSourcePath = (path: string): boolean => LOGGER_FOLDER.test(path);

export function normalizeStackPath(text: string): string {
  const trimmed = text.trim();
  const path = PATH_FORMS.find((form) => form.test(trimmed))?.exec(trimmed)?.[1] ?? '';
  return path
    .replace(/\?.*/, '')
    .replaceAll('\\', '/')
    .replace(/^\/*(\.\/)?/, '');
}

export function toSourceRootPath(path: string, root: string): string {
  const segments = path.split('/').filter(Boolean);
  const start = segments.indexOf(root);
  return (start < 0 ? [root, ...segments] : segments.slice(start)).join('/');
}

const siteOfLine = remembered((rootAndLine) => {
  const rootLength = rootAndLine.indexOf(ROOT_SEPARATOR);
  const [, file = '', lineNumber] = POSITION.exec(rootAndLine.slice(rootLength + ROOT_SEPARATOR.length)) ?? [];
  const path = normalizeStackPath(file);
  if (!path || isLoggerSourcePath(path)) return undefined;
  return `${toSourceRootPath(path, rootAndLine.slice(0, rootLength))}:${lineNumber}`;
});
