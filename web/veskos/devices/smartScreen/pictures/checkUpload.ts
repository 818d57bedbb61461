import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { formatMessage } from '../../../foundation/messages/lookup';
import { readImageSize } from '../../../layers/gallery/renderPicture';

/** The most pictures that the smart screen takes. */
export const MAX_PICTURE_COUNT = 100;
const MAX_PICTURE_MB = 20;
const BYTES_PER_MB = 1024 ** 2;

/** Finds why none of these files is uploaded, in the operator's language. All are taken or none. */
export async function findUploadObstacle(files: readonly File[], presentCount: number): Promise<string | undefined> {
  const placeCount = Math.max(0, MAX_PICTURE_COUNT - presentCount);
  if (files.length > placeCount) {
    return [
      formatMessage({ id: 'dorazi-upload-img-msg-first' }),
      MAX_PICTURE_COUNT,
      formatMessage({ id: 'dorazi-upload-img-msg-mid' }),
      placeCount,
      formatMessage({ id: 'dorazi-upload-img-msg-last' }),
    ].join('');
  }
  const oversized = files.filter(({ size }) => size > MAX_PICTURE_MB * BYTES_PER_MB);
  if (oversized.length > 0) {
    const values = { name: joinNames(oversized), maxSize: MAX_PICTURE_MB };
    return formatMessage({ id: 'dorazi-upload-img-msg-oversize-name' }, values);
  }
  const sizes = await Promise.all(files.map(readImageSize));
  const unreadable = files.filter((_, place) => sizes[place]?.width === 0);
  if (unreadable.length > 0) {
    return formatMessage({ id: 'dorazi-upload-img-msg-invalid-name' }, { name: joinNames(unreadable) });
  }
  return findLackOfSpace(files);
}

const joinNames = (files: readonly File[]) =>
  files.map(({ name }) => name).join(formatMessage({ id: 'dorazi-upload-img-msg-oversize-name-separator' }));

async function findLackOfSpace(files: readonly File[]): Promise<string | undefined> {
  const freeMb = await readFreeMb();
  // If the room is unknown, the service decides.
  if (freeMb === undefined) return undefined;
  if (files.reduce((sum, { size }) => sum + size, 0) <= freeMb * BYTES_PER_MB) return undefined;
  return formatMessage({ id: 'dorazi-static-img-space-insufficient' }, { num: Math.floor(freeMb) });
}

/** Reads how much room is left for pictures. Gives nothing where the shell cannot tell. */
export async function readFreeMb(): Promise<number | undefined> {
  const answer = await window.desktopBridge?.getSmartScreenStaticPictureStorageUsage().catch(() => undefined);
  if (answer?.code !== ReplyCode.success) return undefined;
  const { usedCapacityBytes, totalCapacityBytes } = answer.data;
  return Math.max(0, totalCapacityBytes - usedCapacityBytes) / BYTES_PER_MB;
}
