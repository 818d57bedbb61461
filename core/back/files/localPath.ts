import { sep } from 'node:path';

/** The path in the form of this system. Pages join the names of a path with backslashes everywhere. */
export const toLocalPath = (path: string) => (sep === '\\' ? path : path.replaceAll('\\', '/'));
