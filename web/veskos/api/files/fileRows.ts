import type { FolderEntry } from '../../foundation/types/consoleSettings';

/** The kinds of files, by their extension. The values are these extensions, but for the first two. */
export enum FileKind {
  unknown = 'unknown',
  folder = 'folder',
  doc = 'doc',
  docx = 'docx',
  pdf = 'pdf',
  mp4 = 'mp4',
  xls = 'xls',
  xlsx = 'xlsx',
  zip = 'zip',
  vprj = 'vprj',
  vplg = 'vplg',
  png = 'png',
  jpg = 'jpg',
  bmp = 'bmp',
  jpeg = 'jpeg',
  ppt = 'ppt',
  pptx = 'pptx',
  txt = 'txt',
}

/** A file or folder in the browser of a removable disk. */
export interface FileRow {
  index: number;
  /** The address of the file as a picture. */
  path: string;
  /** The name of the file, without its folder. */
  filePath: string;
  isDir: boolean;
  type: FileKind;
  size: number;
  updateTime: number;
  isImage: boolean;
}

export interface RowFilter {
  /** The extensions of the files that are shown, without their dots. Without a list, every file is. */
  extensions?: readonly string[];
  /** The largest size of a picture. Larger ones are hidden. */
  maxPictureBytes?: number;
}

/** The address at which the page server hands out the pictures on listed disks. */
const PICTURE_ROUTE = '/shell/disk-pictures/';
const PICTURES: readonly FileKind[] = [FileKind.bmp, FileKind.jpeg, FileKind.png, FileKind.jpg];
const NOT_BY_EXTENSION: readonly string[] = [FileKind.unknown, FileKind.folder];

const isKind = (text: string): text is FileKind =>
  Object.values<string>(FileKind).includes(text) && !NOT_BY_EXTENSION.includes(text);

function toKind({ isDir, filePath }: FolderEntry): FileKind {
  if (isDir) return FileKind.folder;
  const extension = /\.([^.\\/]+)$/.exec(filePath)?.[1]?.toLowerCase() ?? '';
  return isKind(extension) ? extension : FileKind.unknown;
}

/** The entries of a folder that the operator may see, numbered in the order of the listing. */
export function toFileRows(
  entries: readonly FolderEntry[],
  { extensions, maxPictureBytes = Infinity }: RowFilter,
): FileRow[] {
  const isAllowed = ({ isDir, filePath }: FolderEntry) =>
    isDir || !extensions || extensions.some((extension) => filePath.toLowerCase().endsWith(`.${extension}`));
  return entries
    .filter(isAllowed)
    .map((entry) => ({ entry, type: toKind(entry), isImage: PICTURES.includes(toKind(entry)) }))
    .filter(({ entry, isImage }) => !isImage || entry.size <= maxPictureBytes)
    .map(({ entry, type, isImage }, index) => ({
      ...entry,
      index,
      type,
      isImage,
      path: PICTURE_ROUTE + encodeURIComponent(entry.filePath),
      filePath: entry.filePath.split(/[\\/]/).findLast(Boolean) ?? '',
    }));
}

export type SortKey = 'filePath' | 'updateTime' | 'type' | 'size';

/** Sorts rows. Those without a time or size come first, and equal rows stand by name. */
export function sortRows(rows: readonly FileRow[], key: SortKey, isDescending: boolean): FileRow[] {
  const byName = (a: FileRow, b: FileRow) => a.filePath.localeCompare(b.filePath, undefined, { numeric: true });
  const compare = (a: FileRow, b: FileRow) => {
    if (key === 'filePath') return byName(a, b);
    return key === 'type' ? a.type.localeCompare(b.type) : (a[key] || 0) - (b[key] || 0);
  };
  return rows.toSorted((a, b) => (isDescending ? -compare(a, b) : compare(a, b)) || byName(a, b));
}

export const NO_VALUE = '- -';

const UNITS = [
  [1024 ** 3, 'G'],
  [1024 ** 2, 'MB'],
  [1024, 'KB'],
] as const;

export function toSizeText(bytes: number | undefined): string {
  if (!bytes || bytes < 0) return NO_VALUE;
  const [unitBytes, unit] = UNITS.find(([least]) => bytes >= least) ?? UNITS[2];
  return (bytes / unitBytes).toFixed(1) + unit;
}
