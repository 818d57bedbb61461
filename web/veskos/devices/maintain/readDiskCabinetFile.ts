/** The address at which the page server hands out the files for cabinets on listed disks. */
const CABINET_FILE_ROUTE = '/shell/disk-cabinet-files/';

/**
 * Reads a file for cabinets on a removable disk, as if it had been picked in the page. Gives its size alone when it has
 * more than `maxBytes`, and nothing when it cannot be read.
 */
export async function readDiskCabinetFile(path: string, maxBytes: number): Promise<File | number | undefined> {
  try {
    const response = await fetch(CABINET_FILE_ROUTE + encodeURIComponent(path));
    if (!response.ok) return undefined;
    const size = Number(response.headers.get('Content-Length'));
    if (size > maxBytes) {
      await response.body?.cancel();
      return size;
    }
    return new File([await response.blob()], path.split(/[\\/]/).at(-1) ?? path);
  } catch {
    // The disk was pulled out meanwhile.
    return undefined;
  }
}
