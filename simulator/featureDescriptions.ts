import { readdirSync, readFileSync } from 'node:fs';
import { join, sep } from 'node:path';

/** The folder of the descriptions. The build copies it next to the bundle, so this path holds there too. */
const ROOT = join(import.meta.dirname, 'descriptions');

const COMMENT = /<!--.*?-->/gs;
const INCLUDE = /<Include Part="([^"]+)"\/>/g;

export type DescriptionFolder =
  | 'shared'
  | 'largeProcessor'
  | 'machineRoom'
  | 'projectionRoom'
  | 'simpleSwitcher'
  | 'matrixSwitcher'
  | 'allInOneBox'
  | 'ledWorkshop'
  | 'neutralBox'
  | 'mixedCardBox'
  | 'frameSwitcher'
  | 'smallDevice'
  | 'olderSmallDevice'
  | 'pictureKeys'
  | 'console';

/** The text of each document, by its path below "deviceconfig/". */
export type Documents = Readonly<Record<string, string>>;

const folders = new Map<DescriptionFolder, Documents>();

/** Reads all documents of a folder, once, when it is first asked for. */
export function readDocuments(folder: DescriptionFolder): Documents {
  const known = folders.get(folder);
  if (known) return known;

  const paths = readdirSync(join(ROOT, folder), { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('.xml'))
    .map((path) => path.replaceAll(sep, '/'))
    .sort();
  const documents = Object.fromEntries(paths.map((path) => [path, readWithParts(join(folder, path))]));
  folders.set(folder, documents);
  return documents;
}

/** Joins all documents into the one text that a device answers with. */
export function toListing(documents: Documents): string {
  const files = Object.entries(documents).map(
    ([path, text]) => `<File path="deviceconfig/${path}"><data>${text}</data></File>`,
  );
  return `<Files>${files.join('')}</Files>`;
}

function readWithParts(path: string): string {
  return readFileSync(join(ROOT, path), 'utf8')
    .replace(COMMENT, '')
    .replace(/>\s+</g, '><')
    .trim()
    .replace(INCLUDE, (_, part: string) => readWithParts(join('parts', `${part}.xml`)));
}
