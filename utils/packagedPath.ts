// The path operations of the system, with relative paths anchored to the resources folder in an installed build.
import originalPath from 'node:path';
import type { Installation } from '../platform/index';

export { originalPath };
export const { dirname, basename, extname, parse, format, isAbsolute, relative, sep, delimiter, posix, win32 } =
  originalPath;

let installation: Installation | undefined;

/** Called once at start, with what the platform reports. */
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

/** Where a program that ships with the application lies. */
export function getExecutablePath(relativePath: string): string {
  if (!isArchiveEnabled()) return originalPath.join(getAppRoot(), relativePath);
  const resources = getResourcesPath();
  return originalPath.join(
    relativePath.startsWith('testtool/') ? resources.replace(/\\resources$/, '') : resources,
    relativePath,
  );
}
