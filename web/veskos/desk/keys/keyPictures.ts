import { getServicePictureUrl } from '../../foundation/config/serviceAddress';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';

/** The number in the addresses of key pictures. It also differs from that of an earlier load of the page. */
const editionAtom = createAtom('key-pictures', Date.now()); // @owner page

const fetchAnew = (): void => editionAtom.set(editionAtom.get() + 1);

/** Has the pictures of all keys fetched anew in each window, since a new one may have the path of an old one. */
export function renewKeyPictures(): void {
  fetchAnew();
  // The browser tells the other windows of what is stored.
  pageStorage.setItem(editionAtom.key, String(editionAtom.get()));
}

globalThis.addEventListener?.('storage', ({ key }) => {
  if (key === editionAtom.key) fetchAnew();
});

/** Gives the address of a key's picture, past what the browser has kept. */
export function useKeyPictureUrl(path: string | undefined): string | undefined {
  const edition = useAtomValue(editionAtom);
  return path ? `${getServicePictureUrl(path)}?tempid=${edition}` : undefined;
}
