import type { KeyStyle } from '../../foundation/types/deskKeys';

/** A folder that is named by a UUID, as the service names those of key pictures. */
const RESOURCE_FOLDER = /\/[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}\//;

/** Makes a path lead into the folder of this installation. A configuration may come from another console. */
export const relocateResourcePath = (text: string | undefined, folder: string | undefined): string =>
  folder ? (text ?? '').replace(RESOURCE_FOLDER, () => `/${folder}/`) : (text ?? '');

/**
 * Reads the stored look of a key. A text that cannot be read counts as no look at all, so that the key is still drawn.
 */
export function parseKeyStyles(text: string | undefined, resourceDir: string | undefined): KeyStyle {
  // The folder becomes a part of a JSON text, so its special characters are escaped.
  const folder = resourceDir && JSON.stringify(resourceDir).slice(1, -1);
  try {
    const style: unknown = JSON.parse(relocateResourcePath(text || '{}', folder));
    return style instanceof Object && !Array.isArray(style) ? style : {};
  } catch {
    return {};
  }
}
