import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../../../../tests/support/isolatedRun';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { ProjectFileContent } from '../../foundation/enums/projectFiles';
import { useScreenStore } from '../../screens/stores/screenStore';
import { type ImportStates, importProject } from './importProject';
import { describeProjectRefusal, exportProject } from './projectFiles';

const [A, B] = ['SIM30006A', 'SIM30006B'];
const fileType = [ProjectFileContent.resourceFile, ProjectFileContent.deviceParam];
const toSame = (...snList: string[]) => snList.map((sn) => ({ fileSn: sn, sn, fileType }));
const nameScreens = () => useScreenStore.getState().allScreen.map(({ name }) => name);

async function startWithFile() {
  const live = await startLiveConsole();
  const filePath = join(makeFolder(), 'show.vprj');
  expect(await exportProject(filePath)).toBeUndefined();
  await expect.poll(() => live.service.state.devices[A]?.baseInfo.status).toBe(1);
  const seen: ImportStates[] = [];
  const importTo = (...snList: string[]) =>
    importProject({ filePath, devices: toSame(...snList) }, (states) => seen.push(states), 1000);
  return { ...live, filePath, seen, importTo };
}

test('an import is followed on each device, and the page then shows what it brought back', async () => {
  const { device, other, importTo, seen } = await startWithFile();
  const before = nameScreens();
  other('POST vexhub/screen/normal-delete', { body: { guidList: device(A).screenList.map(({ guid }) => guid) } });
  await expect.poll(nameScreens).not.toEqual(before);

  expect(await importTo(A, B)).toBeUndefined();
  expect(seen.some((states) => states[B]?.state === 'ongoing' && states[B].percent > 0)).toBe(true);
  expect(seen.at(-1)).toMatchObject({ [A]: { state: 'done', percent: 100 }, [B]: { state: 'done' } });
  await expect.poll(nameScreens).toEqual(before);
});

test('a device that leaves during an import has an unknown end, and a refusal is told in words', async () => {
  const { service, importTo, seen } = await startWithFile();
  const refusal = (await importTo(A)) ?? expect.unreachable();
  expect(describeProjectRefusal(refusal)).toContain('A screen needs all its devices.');
  expect(seen.at(-1)).toEqual({});

  const ended = importTo(A, B);
  await expect.poll(() => seen.at(-1)?.[B]?.percent).toBeGreaterThan(0);
  service.cause(B, 'condition', { online: 0 });
  expect(describeProjectRefusal((await ended) ?? expect.unreachable())).toBe('Failed to import project file.');
  expect(seen.at(-1)).toMatchObject({ [A]: { state: 'failed' }, [B]: { state: 'unknown' } });
});

test('an import that the service does not answer is followed all the same, if it has begun', async () => {
  const { service, importTo, seen } = await startWithFile();
  service.faults.add({ kind: 'disconnect', endpoint: 'POST vexhub/project/import', times: 1 });
  expect(describeProjectRefusal((await importTo(A, B)) ?? expect.unreachable())).toContain('did not');
  expect(seen.at(-1)).toMatchObject({ [A]: { state: 'unknown' }, [B]: { state: 'unknown' } });

  service.faults.add({ kind: 'cutOff', endpoint: 'POST vexhub/project/import', times: 1 });
  expect(await importTo(A, B)).toBeUndefined();
  expect(seen.at(-1)).toMatchObject({ [A]: { state: 'done' }, [B]: { state: 'done' } });
});
