import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { A } from '../support/showBench';

const TABLE = '.source-backup';
const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';
const [CAMERA_1, CAMERA_2] = [1, 2];

test('an operator pairs two inputs; the backup takes over on air, and the desk switches back', async () => {
  const { simulator, click, until, untilGone, text, goTo } = await openPage('/device');
  const { service, desk } = simulator;
  const readPairs = () => service.state.devices[A]?.sourceBackup.backup ?? [];
  async function choose(row: number, name: string): Promise<void> {
    await click(`${TABLE} tbody tr:nth-child(${row}) .ant-select`);
    await click(`${DROPDOWN} .ant-select-tree-title ::-p-text(${name})`);
    await untilGone(DROPDOWN);
  }

  await click(`${TABLE} [role=switch]`);
  await click(`${TABLE}-actions button:enabled`);
  await choose(1, 'Camera 1');
  expect(readPairs()).toEqual([]);
  await choose(2, 'Camera 2');
  await expect.poll(readPairs).toMatchObject([{ primarySourceId: CAMERA_1, backupSourceId: CAMERA_2 }]);
  await until(`${TABLE} tr:nth-child(1) [data-in-use=true]`);

  await goTo('/editor');
  desk.connect();
  const tile = '.source-library [data-name="Camera 1"]';
  await text(`${tile} .origin abbr`).toBe('MAIN');
  service.cause(A, 'signal', { interfaceId: CAMERA_1, signal: 'none' });
  await text(`${tile} .origin abbr`).toBe('BAK');
  await until('.source-library [data-name="Camera 2"][data-pgm=true]');

  // When the main source has its signal back, it waits for the operator.
  service.cause(A, 'signal', { interfaceId: CAMERA_1, signal: 'good' });
  await expect
    .poll(() => desk.read().keys.sources.find(({ label }) => label === 'Camera 1')?.notes)
    .toEqual(['backup']);
  desk.press('functions', 'BACKUP');
  desk.press('sources', 'Camera 1');
  await text(`${tile} .origin abbr`).toBe('MAIN');
  await until(`${tile}[data-pgm=true]`);
  expect(readPairs()).toMatchObject([{ usingSourceId: CAMERA_1 }]);
});
