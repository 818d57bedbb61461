// The log in the browser's database. What belongs together changes in one transaction, so that windows which write at
// the same time, and writes that fail halfway, leave the counts of the buckets true.
import { Dexie, type Table } from 'dexie';
import { LOG_DB_SCHEMA } from '../config';
import { readLogDatabaseName, readLogMaxItems } from '../readLogConfig';
import { groupByBucket, type LogBucket, type PersistedLogRow } from './persistedRow';

/** What is known of a bucket without reading its rows. */
interface LogBucketMeta extends LogBucket {
  key: string;
  count: number;
  sizeBytes: number;
  oldestTimestamp: string;
  newestTimestamp: string;
  updatedAt: number;
}

type LogDatabase = Dexie & { applogs: Table<PersistedLogRow, number>; logBuckets: Table<LogBucketMeta, string> };

const MAX_BUCKET_SIZE = 5_000_000;

let database: LogDatabase | undefined;

/** Either stores all rows or fails and stores none. */
export async function appendToDatabase(rows: readonly PersistedLogRow[]): Promise<void> {
  await change(async (db) => {
    for (const { bucket, rows: added } of groupByBucket(rows)) {
      await db.applogs.bulkAdd(added);
      const previous = await db.logBuckets.get(keyOf(bucket));
      await keepWithinLimits(db, addToMeta(bucket, previous, added));
    }
  });
}

/** Removes the days that are not to be kept, and the surplus since the limits were lowered. */
export async function cleanDatabase(keptDates: readonly string[]): Promise<void> {
  await change(async (db) => {
    await db.applogs.where('bucketDate').noneOf(keptDates).delete();
    await db.logBuckets.where('bucketDate').noneOf(keptDates).delete();
    for (const meta of await db.logBuckets.toArray()) if (isOverLimits(meta)) await keepWithinLimits(db, meta);
  });
}

const keyOf = ({ category, bucketDate }: LogBucket) => `${category}::${bucketDate}`;

const isOverLimits = ({ count, sizeBytes }: Pick<LogBucketMeta, 'count' | 'sizeBytes'>) =>
  count > readLogMaxItems() || sizeBytes > MAX_BUCKET_SIZE;

async function change(work: (db: LogDatabase) => Promise<void>): Promise<void> {
  database ??= openDatabase();
  const db = database;
  try {
    await db.transaction('rw', db.applogs, db.logBuckets, () => work(db));
  } catch (error) {
    // A database that could not be opened would refuse everything from now on, so it is made anew.
    if (!db.isOpen() && database === db) database = undefined;
    throw error;
  }
}

function openDatabase(): LogDatabase {
  const db = new Dexie(readLogDatabaseName(), { indexedDB, IDBKeyRange }) as LogDatabase;
  db.version(LOG_DB_SCHEMA.version).stores(LOG_DB_SCHEMA.tables);
  return db;
}

function addToMeta(
  bucket: LogBucket,
  previous: LogBucketMeta | undefined,
  added: readonly PersistedLogRow[],
): LogBucketMeta {
  const times = added.map(({ timestamp }) => timestamp).sort();
  const [first = '', last = ''] = [times[0], times.at(-1)];
  return {
    ...bucket,
    key: keyOf(bucket),
    count: (previous?.count ?? 0) + added.length,
    sizeBytes: added.reduce((sum, { sizeBytes }) => sum + sizeBytes, previous?.sizeBytes ?? 0),
    oldestTimestamp: previous && previous.oldestTimestamp < first ? previous.oldestTimestamp : first,
    newestTimestamp: previous && previous.newestTimestamp > last ? previous.newestTimestamp : last,
    updatedAt: Date.now(),
  };
}

/** Removes the oldest rows of a bucket until it is within its limits, and stores what is then known of it. */
async function keepWithinLimits(db: LogDatabase, meta: LogBucketMeta): Promise<void> {
  if (!isOverLimits(meta)) {
    await db.logBuckets.put(meta);
    return;
  }

  const left = { ...meta };
  const surplus: number[] = [];
  let oldest: PersistedLogRow | undefined;
  await db.applogs
    .where('[bucketDate+timestamp]')
    .between([meta.bucketDate, Dexie.minKey], [meta.bucketDate, Dexie.maxKey])
    .filter(({ category }) => category === meta.category)
    .until((row) => {
      if (!isOverLimits(left)) {
        oldest = row;
        return true;
      }
      surplus.push(row.id as number);
      left.count -= 1;
      left.sizeBytes -= row.sizeBytes;
      return false;
    })
    .each(() => {});
  await db.applogs.bulkDelete(surplus);
  if (oldest) await db.logBuckets.put({ ...left, oldestTimestamp: oldest.timestamp });
  else await db.logBuckets.delete(meta.key);
}
