// Paths of the system. In an installed build, relative ones begin at the resources folder.
import originalPath from 'node:path';
import type { Installation } from '../platform/index';

export { originalPath };
export const { dirname, basename, extname, parse, format, isAbsolute, relative, sep, delimiter, posix, win32 } =
  originalPath;

let installation: Installation | undefined;

/** Notes where the console is installed, as the platform reports it at the start. */
export function setInstallation(reported: Installation): void {
  installation = reported;
}

function getInstallation(): Installation {
  if (!installation) throw new Error('The installation is not known yet.');
  return installation;
}

export const isArchiveEnabled = () => installation?.isPackaged ?? false;
export const getResourcesPath = () => getInstallation().resourcesPath;
export const getAppRoot = () => getInstallation().appRoot;

export const resolveArchivePath = (path: string) =>
  isArchiveEnabled() && !isAbsolute(path) ? originalPath.join(getResourcesPath(), path) : path;

const anchored =
  (combine: (...parts: string[]) => string) =>
  (...parts: (string | null | undefined)[]) => {
    const present = parts.filter((part) => typeof part === 'string');
    return present.length === 0 ? '' : resolveArchivePath(combine(...present));
  };

export const join = anchored(originalPath.join);
export const resolve = anchored(originalPath.resolve);
export const normalize = (path: string) => resolveArchivePath(originalPath.normalize(path));

/** The path of a program that ships with the application. */
export function getExecutablePath(relativePath: string): string {
  if (!isArchiveEnabled()) return originalPath.join(getAppRoot(), relativePath);
  const resources = getResourcesPath();
  return originalPath.join(
    relativePath.startsWith('testtool/') ? resources.replace(/\\resources$/, '') : resources,
    relativePath,
  );
}
