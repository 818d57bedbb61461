/*
 * Checks how descriptions get from a simulated device service through the cache to their readers,
 * including faults on the way. Each test starts one or two pages with fresh modules, and two pages
 * in one test share a database. The number of calls to the service's `answer` shows whether a
 * description was requested or came from the cache.
 */
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, expect, test, vi } from 'vitest';
import type { DeviceRecord } from '../../../foundation/types/device';
// Imported here only to be compiled, which would otherwise count against the time of the first test.
import '../../../../../tests/support/connectedPage';
import './XmlUtils';

const [A, B] = ['SIM30006A', 'SIM30006B'];
const WITHOUT_BACKUP = { 'device/feature.xml': '<Vexhub><Device><SourceBackup Support="0"/></Device></Vexhub>' };

// Takes away the stubbed `indexedDB`, so that no test sees the database of the one before.
afterEach(() => void vi.unstubAllGlobals());

/** Starts a new page. Only the database is left of the page before. */
async function startPage() {
  // Clears the state held in modules, such as the opened table and the console description. The
  // imports must follow it, or they would give the old modules.
  vi.resetModules();
  const { connectPage } = await import('../../../../../tests/support/connectedPage');
  const { GlobalInstances } = await import('../../../foundation/instances/globalInstances');
  const { DeviceManagerBase, DeviceStoreKey } = await import('../../../foundation/stores/deviceStores');
  const { loadDeviceDescription } = await import('./loadDescription');
  const { service } = await connectPage();
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  // The spy is set after the page has connected, so requests made while connecting are not
  // counted.
  const answer = vi.spyOn(service, 'answer');

  function simulated(sn: string) {
    const device = service.state.devices[sn];
    if (!device) throw new Error(`There is no device ${sn}.`);
    return device;
  }

  async function load(sn: string, changes?: Partial<DeviceRecord>) {
    const { baseInfo, subcardList } = simulated(sn);
    // `changes` comes last, so a test can present the same device with another version or other
    // cards.
    const description = await loadDeviceDescription({ ...baseInfo, subcards: subcardList, ...changes } as DeviceRecord);
    manager.registerDevice(sn);
    // Puts the description into the store, where `getCurDevice` and `getCurSync` look first.
    manager.updateDeviceStoreByKey(sn, DeviceStoreKey.xml, description);
    return description;
  }
  return { ...(await import('./cache')), ...(await import('./XmlUtils')), service, answer, load };
}

function startFirstPage() {
  vi.stubGlobal('indexedDB', new IDBFactory());
  return startPage();
}

async function fillCache() {
  const page = await startFirstPage();
  await Promise.all([page.load(A), page.load(B)]);
  // Waits until both records have a hash, since a record can be stored with an empty one first.
  // The serial number `none` has no record and is left out, so the length is 2.
  await expect
    .poll(async () => (await page.loadDeviceXmlRecords([A, 'none', B])).filter(({ hash }) => hash))
    .toHaveLength(2);
  return page;
}

test('each device is asked once, and equal descriptions share one map that nobody can change', async () => {
  const { load, answer, service, xmlCousumeCur } = await startFirstPage();
  const box = 'SIM25116A';
  service.cause(box, 'description', { documents: WITHOUT_BACKUP });
  // The order matters: `getCurDevice` starts no request itself, so `load(A)` must already be
  // running for it to wait on.
  const [a, again, awaited, b, other] = await Promise.all([
    load(A),
    load(A),
    xmlCousumeCur.getCurDevice(A),
    load(B),
    load(box),
  ]);

  // Five calls for three devices lead to three requests.
  expect(answer).toHaveBeenCalledTimes(3);
  expect([a, b, other].map((description) => description?.supports('SourceBackup'))).toEqual([true, true, false]);
  expect(again).toBe(a);
  expect(awaited).toBe(a);
  // The two devices have their own readers, but `toBe` demands the very same map behind them.
  expect(b?.data).toBe(a?.data);
  expect(Object.isFrozen(a?.feature()?.getData('Features.Layer'))).toBe(true);
  expect(await xmlCousumeCur.getCurDevice('unknown')).toBeUndefined();
});

test('the next start reads the cache, still shares the map, and keeps a reader that is unchanged', async () => {
  await fillCache();
  const { load, answer } = await startPage();
  const [a, b] = await Promise.all([load(A), load(B)]);
  expect(a?.supports('SourceBackup')).toBe(true);
  expect(b?.data).toBe(a?.data);
  expect(await load(A)).toBe(a);
  // The spy belongs to the second page, so this shows that both descriptions came from the
  // database.
  expect(answer).not.toHaveBeenCalled();
});

test.for<Partial<DeviceRecord>>([{ version: 'V99.1' }, { subcards: [] }])(
  'after the change %j the old description is not used, even while the new one is refused',
  async (change) => {
    const { load, service } = await fillCache();
    service.cause(A, 'description', { documents: WITHOUT_BACKUP });
    // Two refusals are needed because a refused request is repeated in the older way. Together
    // they fail the first load, and the second load gets the new description.
    service.faults.add({ kind: 'refusal', code: 1, endpoint: 'GET node/config-file', times: 2 });
    expect(await load(A, change)).toBeUndefined();
    expect((await load(A, change))?.supports('SourceBackup')).toBe(false);
  },
);

test.for([{ only: 'nothing.xml' }, { documents: { 'connector/6.xml': '<Vexhub><Connectors>' } }])(
  'the listing with the fault %j is neither used nor kept',
  async (fault) => {
    const { load, service } = await startFirstPage();
    service.cause(A, 'description', fault);
    expect(await load(A)).toBeUndefined();
    service.cause(A, 'description', { only: 'device/feature.xml' });
    // Had the faulty listing been kept, this second load would not give the support that the good
    // one declares.
    expect((await load(A))?.supports('SourceBackup')).toBe(true);
  },
);

test('older firmware is asked a second time, in the way that it knows', async () => {
  const { load, service, answer } = await startFirstPage();
  service.cause(A, 'description', { refusesPara1: true });
  expect((await load(A))?.supports('SourceBackup')).toBe(true);
  expect(answer).toHaveBeenCalledTimes(2);
});

test('a device is described although the database does not open', async () => {
  vi.stubGlobal('indexedDB', undefined);
  const { load, loadDeviceXmlRecords } = await startPage();
  expect((await load(A))?.supports('SourceBackup')).toBe(true);
  // Reading the cache directly still rejects; only loading a description copes without the
  // database.
  await expect(loadDeviceXmlRecords([A])).rejects.toThrow();
});

test('a stored listing keeps its hash, and deleting the database ends in one reload', async () => {
  const reload = vi.fn();
  const page = await startFirstPage();
  const listing = (value: number) => `<File path="a.xml"><data><DCS A="${value}"/></data></File>`;
  await page.saveDeviceXmlCache(A, listing(1));
  // B has no stored description, so its update stores nothing and B is absent from the records
  // below.
  await Promise.all([page.updateDeviceXmlHash(A, 'h'), page.updateDeviceXmlHash(B, 'h')]);
  expect(await page.saveDeviceXmlCache(A, listing(2))).toBe(true);
  expect(await page.saveDeviceXmlCache(A, '<File path="a.xml"/>')).toBe(false);
  // The second save replaced the value 1 with 2 but took over the hash `h`. The third had no
  // content to parse, so it answered false and left the record alone.
  expect(await page.loadDeviceXmlRecords([A, B])).toEqual([{ sn: A, hash: 'h', data: { 'a.xml': { A: 2 } } }]);

  vi.stubGlobal('location', { reload });
  // Both calls share one running deletion, hence the single reload.
  await Promise.all([page.deleteDeviceXmlDatabase(), page.deleteDeviceXmlDatabase()]);
  expect(reload).toHaveBeenCalledOnce();
  // The deletion also dropped the opened table, so this read opens a new, empty database.
  expect(await page.loadDeviceXmlRecords([A])).toEqual([]);
});

test('the description of the console is asked for until it has come', async () => {
  const { readConsoleSection, service, answer } = await startFirstPage();
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'GET vexhub/feature-description', times: 1 });
  expect(await readConsoleSection('timeCode')).toBeUndefined();
  expect((await readConsoleSection('timeCode'))?.supports('TimeCode')).toBe(true);
  expect((await readConsoleSection('network'))?.text('Network[0].DefaultNetMask')).toBe('255.255.255.0');
  // The refused request and the one that succeeded make two; the `network` section comes from the
  // description already fetched.
  expect(answer).toHaveBeenCalledTimes(2);
});
