import { Dexie, type Table } from 'dexie';
import { SharedSlot } from '../instances/sharedSlot';
import { logger } from '../logging/logger';

/** The tables of a database by name, each with the description of its keys. */
export type DatabaseSchema = Record<string, string>;

interface Declaration {
  schema: DatabaseSchema;
  version: number;
}

interface Opening {
  declaration?: Declaration;
  connection: Promise<Dexie>;
  /** Resolves when another window blocks the opening. */
  blocked: Promise<void>;
}

type ConfigTable = Table<{ key: string; value: unknown }, string>;

/** How long a call waits for a blocked database. Another window may block it for any length of time. */
export const DATABASE_WAIT_LIMIT_MS = 2000;

/** How long a call waits for a database that is not blocked. On a busy machine it may take many seconds to open. */
const LATE_DATABASE_LIMIT_MS = 30_000;

const DEFAULT_DATABASE = 'vesko';
const DEFAULT_VERSION = 1;
const CONFIG_TABLE = 'config';

const slot: SharedSlot<DBManager> = new SharedSlot(
  () => new DBManager(),
  '[DBManager] 使用壳层注入实例替换 chunk 本地单例',
);

/** The page's databases. The default one also stores small settings by key. */
export class DBManager {
  static getInstance = () => slot.get();
  static setSharedInstance = (instance?: DBManager | null) => slot.adopt(instance);

  /** The openings by name. Calls share an opening from its start, so that they keep their order. */
  private readonly openedDB = new Map<string, Opening>();
  /** The number of operations on the settings that have passed the wait limit and are not done yet. */
  private overdueCount = 0;
  private isReadFailing = false;

  /** Declares a version of a database and opens it. */
  async database(name: string, schema: DatabaseSchema, version = DEFAULT_VERSION): Promise<this> {
    const { connection, blocked } = this.connect(name, { schema, version });
    await withinWaitLimit(connection, blocked);
    return this;
  }

  /** A database other than the default one that was not declared is opened with the tables that it has. */
  open({ name = DEFAULT_DATABASE }: { name?: string } = {}): Promise<Dexie> {
    const { connection, blocked } = this.connect(name);
    return withinWaitLimit(connection, blocked);
  }

  /** Reads a setting. Gives nothing for a missing key, and also when the database fails or is blocked. */
  async getItem<Value = unknown>(key: string): Promise<Value | undefined> {
    // Further reads would only wait behind the one that is stuck, and each would hold up its caller.
    if (this.overdueCount > 0) return undefined;
    try {
      const record = await this.withConfig((table) => table.get(key));
      this.isReadFailing = false;
      return record?.value as Value | undefined;
    } catch (error) {
      if (!this.isReadFailing) logger.error('getItem error', error);
      this.isReadFailing = true;
      return undefined;
    }
  }

  /** Stores a setting. If the database does not open, that is logged. A failed write rejects, a blocked one waits. */
  setItem(key: string, value: unknown): Promise<void> {
    return this.write((table) => table.put({ key, value }));
  }

  /**
   * Replaces a setting by what `change` makes of it, which gets nothing for a missing key. Other windows cannot write in
   * between, and unlike after `getItem`, a value that could not be read is never taken for a missing one.
   */
  changeItem<Value>(key: string, change: (stored: unknown) => Value): Promise<void> {
    return this.write((table) =>
      table.db.transaction('rw', table, async () => {
        const record = await table.get(key);
        await table.put({ key, value: change(record?.value) });
      }),
    );
  }

  private async write(work: (table: ConfigTable) => Promise<unknown>): Promise<void> {
    let hasStarted = false;
    try {
      await this.withConfig((table) => {
        hasStarted = true;
        return work(table);
      });
    } catch (error) {
      if (hasStarted) throw error;
      logger.error('setItem error', error);
    }
  }

  removeItem(key: string): Promise<void> {
    return this.withConfig((table) => table.delete(key));
  }

  private withConfig<Result>(use: (table: ConfigTable) => Promise<Result>): Promise<Result> {
    const { connection, blocked } = this.connect(DEFAULT_DATABASE);
    const work = connection.then((opened) => use(opened.table(CONFIG_TABLE)));
    return withinWaitLimit(work, blocked, () => {
      const done = () => this.overdueCount--;
      this.overdueCount++;
      work.then(done, done);
    });
  }

  private connect(name: string, declaration?: Declaration): Opening {
    const earlier = this.openedDB.get(name);
    if (earlier && (!declaration || JSON.stringify(declaration) === JSON.stringify(earlier.declaration))) {
      return earlier;
    }

    let onBlocked = () => {};
    const blocked = new Promise<void>((resolve) => {
      onBlocked = resolve;
    });
    const connection = openDatabase(name, { declaration, replaced: earlier?.connection, onBlocked });
    const opening: Opening = { declaration, connection, blocked };
    this.openedDB.set(name, opening);
    opening.connection.catch(() => this.openedDB.get(name) === opening && this.openedDB.delete(name));
    return opening;
  }
}

interface OpeningSteps {
  declaration?: Declaration;
  replaced?: Promise<Dexie>;
  onBlocked(): void;
}

async function openDatabase(name: string, { declaration, replaced, onBlocked }: OpeningSteps): Promise<Dexie> {
  // The replaced connection is closed, but opens again if somebody still uses it.
  (await replaced?.catch(() => undefined))?.close({ disableAutoOpen: false });

  const connection = new Dexie(name, { indexedDB: globalThis.indexedDB, IDBKeyRange: globalThis.IDBKeyRange });
  connection.on('blocked', onBlocked);
  const schema = name === DEFAULT_DATABASE ? { ...declaration?.schema, [CONFIG_TABLE]: 'key' } : declaration?.schema;
  if (schema) connection.version(declaration?.version ?? DEFAULT_VERSION).stores(schema);
  return connection.open();
}

/** Waits for an operation up to the limit. The operation itself goes on after that. */
function withinWaitLimit<Result>(
  work: Promise<Result>,
  blocked: Promise<void>,
  onOverdue?: () => void,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isDone = false;
    function waitAtMost(limitMs: number): void {
      clearTimeout(timer);
      if (isDone) return;
      timer = setTimeout(() => {
        isDone = true;
        onOverdue?.();
        reject(new Error(`The page database did not answer within ${limitMs} ms.`));
      }, limitMs);
    }
    waitAtMost(LATE_DATABASE_LIMIT_MS);
    void blocked.then(() => waitAtMost(DATABASE_WAIT_LIMIT_MS));
    work.then(resolve, reject).finally(() => {
      isDone = true;
      clearTimeout(timer);
    });
  });
}
