/*
 * Tests the cabinet library and firmware updates by sending requests to a simulated model. Each
 * test starts its own model, so nothing carries over. Work that takes time ends only when the test
 * moves the clock on with advance.
 */
import { expect, test } from 'vitest';
import { startModel, upload } from '../../../tests/support/modelBench';
import { CABINET_WORK_MS } from './workOnCabinets';

const sn = 'SIM25116A';
const other = 'SIM25116B';

test('the library takes a file, is held meanwhile, and gives the space back', () => {
  const { send, advance } = startModel();
  const free = () => send('GET cabinet/bcp/residual-space', { sn }).data;
  // The free space is compared with this first reading, so the test does not depend on what the
  // library holds at the start.
  const before = free();
  send('POST vexhub/cabinet/upgrade', { query: { sn }, form: upload('Curve 1.9 V2.0.1.bcp') });
  // Time has not moved since the upload, so the import still holds the library. The 1 at the end
  // of the message stands for that import.
  expect(send('DELETE cabinet/bcp', { sn, body: { ids: [1001] } })).toMatchObject({
    code: 8257,
    message: 'cabinet library busy-1',
  });
  advance(CABINET_WORK_MS);
  const added = send('GET vexhub/packet/list').data.find(({ name }) => name === 'Curve 1.9');
  // The file name was split into name and version, and the space fell by the 10 bytes of the file.
  expect([added?.sn, added?.version, free()]).toEqual([sn, 'V2.0.1', before - 10]);

  const ids = [added?.id ?? 0];
  // The entry is of the bcp kind, so the rcfgx endpoint must not find it.
  expect(send('DELETE cabinet/rcfgx', { sn, body: { ids } }).code).not.toBe(0);
  send('DELETE vexhub/bcp', { body: { list: [{ sn, ids }] } });
  expect(free()).toBe(before);
});

test('a pack brings its cabinets to its version, and a virtual cabinet is deleted on its own device', () => {
  const { send, device } = startModel();
  send('PUT cabinet/bcp/upgrade', { sn, body: { ids: [1001] } });
  // Only the device that was addressed changes, although the other has a cabinet in the same
  // place.
  expect([sn, other].map((box) => device(box).cabinetList[0]?.version)).toEqual(['V1.3.0', 'V1.2.0']);
  // The request names no device. It is found by the id of the entry.
  send('DELETE vexhub/virtual-cabinet', { body: { ids: [2003] } });
  expect([sn, other].map((box) => device(box).cabinetLibraryList.length)).toEqual([3, 2]);
});

test('a virtual cabinet is added and changed, and never gets the name of another', () => {
  const { send, device } = startModel();
  const cabinet = { sn, name: 'Corner', width: 48, height: 180 };
  send('POST vexhub/virtual-cabinet', { body: cabinet });
  // New entries are put at the end of the list, so the last one is the cabinet just added.
  const id = device(sn).cabinetLibraryList.at(-1)?.id ?? 0;
  send('PUT vexhub/virtual-cabinet', { body: { ...cabinet, id, width: 64 } });
  expect([
    send('POST vexhub/virtual-cabinet', { body: cabinet }).message,
    send('PUT vexhub/virtual-cabinet', { body: { ...cabinet, id, name: 'Half tile' } }).message,
  ]).toEqual(['name Corner already exist', 'name Half tile already exist']);
  // The library starts with three entries. What follows must be the one cabinet, changed but not
  // doubled.
  expect(device(sn).cabinetLibraryList.slice(3)).toMatchObject([{ id, name: 'Corner', width: 64 }]);
});

test('firmware goes into the named cabinets only, and another kind of file nowhere', () => {
  const { send, advance, device } = startModel();
  const flash = (name: string) =>
    send('POST vexhub/cabinet/upgrade', { query: { sn, cabinetIDs: [1002] }, form: upload(name) });
  expect(flash('Receiver V9.0.txt').message).toBe('incorrect file format');
  // The ending in capitals shows that its case does not matter.
  flash('Receiver V2.1.ZIP');
  advance(CABINET_WORK_MS);
  // Cabinet 1002 is second in the list. The first was not named and keeps its version.
  expect(device(sn).cabinetList.slice(0, 2)).toMatchObject([{ version: 'V1.2.0' }, { version: 'V2.1' }]);
});
