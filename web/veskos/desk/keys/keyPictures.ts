import { getServicePictureUrl } from '../../foundation/config/serviceAddress';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';

/** The number in the addresses of key pictures. It also differs from that of an earlier load of the page. */
const editionAtom = createAtom('key-pictures', Date.now()); // @owner page

/** Has the pictures of all keys fetched anew, since a new one may have the path of an old one. */
export const renewKeyPictures = (): void => editionAtom.set(editionAtom.get() + 1);

/** Gives the address of a key's picture, past what the browser has kept. */
export function useKeyPictureUrl(path: string | undefined): string | undefined {
  const edition = useAtomValue(editionAtom);
  return path ? `${getServicePictureUrl(path)}?tempid=${edition}` : undefined;
}
