const SEPARATOR = '\\';

/** The characters that no file name on the service's computer may contain. */
const DISALLOWED = /[\\/:*?"<>|\p{Cc}]/gu;

interface BrowserChoice {
  /** The names of the folders that lead to the shown one, itself included. */
  path: readonly string[];
  mode: 'import' | 'export';
  isMultiple?: boolean;
  selected?: readonly string[];
  /** The name of the file that an export writes. */
  name?: string;
  extension?: string;
}

/** Called with what the operator has chosen in the file browser: a file with its folder, or several files. */
export type ConfirmFiles = (files: string | string[], folder?: string, fileName?: string) => void;

/**
 * Confirms what the operator has chosen or named in the file browser, with full paths. Without a file nothing happens.
 */
export function buildFileBrowserPath(choice: BrowserChoice, onConfirm: ConfirmFiles): void {
  const { path, mode, isMultiple, selected = [], name = '', extension = '' } = choice;
  const folder = [...path, ''].join(SEPARATOR);
  if (mode === 'import' && isMultiple) {
    if (selected.length > 0) onConfirm([...new Set(selected.map((file) => folder + file))]);
    return;
  }
  const fileName = mode === 'import' ? selected[0] : toFileName(name, extension);
  if (fileName) onConfirm(folder + fileName, folder, fileName);
}

/**
 * The name of a file as the operator has typed it, without what no file name may contain. An extension that was typed
 * with the name does not come twice.
 */
export function toFileName(name: string, extension: string): string | undefined {
  const type = extension.replace(DISALLOWED, '').trim();
  let bareName = name.replace(DISALLOWED, '').trim();
  for (const typed of [type, '.bin', '.sdp']) {
    if (typed && bareName.toLowerCase().endsWith(typed.toLowerCase())) bareName = bareName.slice(0, -typed.length);
  }
  return bareName && bareName + type;
}
