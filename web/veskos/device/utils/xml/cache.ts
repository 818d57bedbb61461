// Keeps the feature descriptions in a database of the browser, so that the page need not ask every device again when it
// starts.
import { Dexie, type Table } from 'dexie';
import { ReloadReason, reloadPage } from '../../../foundation/config/reloadPage';
import { logger } from '../../../foundation/logging/logger';
import { DBManager } from '../../../foundation/storage/dbManager';
import { deviceReportBus } from '../../reports/reportBus';
import { LOGGED_LISTING_LENGTH } from './parseListing';
import { type SharedMap, shareListing, shareMap } from './sharedMaps';
import type { ConfigMap } from './xmlValue';

export interface XmlCacheRecord {
  sn: string;
  /** Tells which model, software and cards the device had when it gave this description. Empty if that is unknown. */
  hash: string;
  data: ConfigMap;
}

type XmlTable = Table<XmlCacheRecord & SharedMap, string>;

export const XML_DATABASE = 'vesko-device-xml';

/**
 * The opening of the database. A failed one is kept as well, or else every device in turn would wait for a blocked
 * database. @owner page
 */
let opening: Promise<XmlTable> | undefined;

let deletion: Promise<void> | undefined; // @owner page

function openTable(): Promise<XmlTable> {
  opening ??= DBManager.getInstance()
    .database(XML_DATABASE, { xml: 'sn' })
    .then((manager) => manager.open({ name: XML_DATABASE }))
    .then((connection) => connection.table('xml'));
  return opening;
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** Stores the description of a device, whose record keeps its hash. Answers whether it was stored. */
export async function saveDeviceXmlCache(sn: string, listing: string, asJson = false): Promise<boolean> {
  try {
    const map = shareListing(listing, asJson);
    if (!map) return false;
    const table = await openTable();
    await table.db.transaction('rw', table, async () => {
      await table.put({ sn, hash: (await table.get(sn))?.hash ?? '', ...map });
    });
    deviceReportBus.emit('device-xml-cache', [sn]);
    return true;
  } catch (error) {
    logListingFailure(sn, listing, error);
    return false;
  }
}

export function logListingFailure(sn: string, listing: string, error: unknown): void {
  logger.error(`解析XML出错 (SN: ${sn}, error: ${messageOf(error)})`, listing.slice(0, LOGGED_LISTING_LENGTH));
}

/** Changes the hash of a stored description. For a device without one, nothing is stored. */
export async function updateDeviceXmlHash(sn: string, hash: string): Promise<void> {
  if (!hash) logger.warn('更新XML Hash时收到空值', { sn, hash });
  try {
    await (await openTable()).update(sn, { hash });
  } catch (error) {
    logger.error('更新XML Hash出错', { sn, error: messageOf(error) });
  }
}

/**
 * Reads the stored descriptions in the order of the serial numbers. Devices without one are left out. Rejects when the
 * database fails.
 */
export async function loadDeviceXmlRecords(snList: readonly string[]): Promise<XmlCacheRecord[]> {
  if (snList.length === 0) return [];
  const records = await (await openTable()).bulkGet([...snList]);
  return records.flatMap((record) =>
    record?.data ? { sn: record.sn, hash: record.hash, data: shareMap(record) } : [],
  );
}

/** Deletes all stored descriptions and reloads the page, which then fetches every description anew. */
export function deleteDeviceXmlDatabase(): Promise<void> {
  deletion ??= deleteAndReload().finally(() => {
    deletion = undefined;
  });
  return deletion;
}

async function deleteAndReload(): Promise<void> {
  try {
    // Deletes through a new connection, because a database that can no longer be opened must be deletable too.
    await new Dexie(XML_DATABASE, { indexedDB: globalThis.indexedDB, IDBKeyRange: globalThis.IDBKeyRange }).delete();
  } catch (error) {
    logger.error('[XML] deleting the XML cache database failed', error);
    return;
  }
  opening = undefined;
  logger.info('[XML] the XML cache database was deleted, the page is about to be reloaded');
  reloadPage({ trigger: ReloadReason.XML_DB_DELETE });
}
