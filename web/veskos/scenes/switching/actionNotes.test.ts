import { expect, test } from 'vitest';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { pause } from '../../../common/pause';
import { OnOff } from '../../foundation/enums/screen';
import { actionNotesAtom, forgetOutcomes } from './actionNotes';
import { applyScreenFreeze, applyScreenFtb, pressFreeze } from './holdScreens';
import { moveTBar } from './moveTBar';
import { setScreenPreview } from './screenPreview';
import { findSwitchObstacle } from './switchObstacles';
import { cutScreens, matchProgramme, takeWithProjectEffect } from './switchScreens';

const readNotes = () => actionNotesAtom.get().map(({ kind, action, object }) => `${action} ${kind}: ${object}`);

test('every refused action is named until the next one begins', async () => {
  const { service } = await startLiveSwitching();
  const refusal = { kind: 'refusal', code: 77, times: 1 } as const;
  const actions = [
    ['take', 'POST vexhub/screen/take', takeWithProjectEffect],
    ['cut', 'POST vexhub/screen/cut', cutScreens],
    ['match', 'POST vexhub/screen/cut', matchProgramme],
    ['freeze', 'POST vexhub/screen/freeze', () => applyScreenFreeze(OnOff.on)],
    ['unblack', 'POST vexhub/screen/ftb', () => applyScreenFtb(OnOff.off)],
    ['preview', 'PUT screen/selected/preview', () => setScreenPreview(OnOff.on)],
  ] as const;
  for (const [action, endpoint, act] of actions) {
    service.faults.add({ ...refusal, endpoint });
    await act();
    await expect.poll(readNotes).toEqual([`${action} failed: Main`]);
    expect(actionNotesAtom.get()[0]?.reason).toContain('77');
  }
  service.faults.add({ kind: 'refusal', code: 77, times: 1, endpoint: 'POST vexhub/screen/tbar' });
  moveTBar({ from: 0, to: 30 });
  await expect.poll(readNotes).toEqual(['tbar failed: Main']);
  expect(await cutScreens()).toBe(true);
  expect(readNotes()).toEqual([]);
});

test('FREEZE that something bars is named as what it was pressed for', async () => {
  await startLiveSwitching();
  moveTBar({ from: 0, to: 30 });
  await pressFreeze();
  expect(readNotes()).toEqual(['freeze failed: Main']);
});

test('a refusal goes once it could be read, though its reason lasts', async () => {
  await startLiveSwitching();
  moveTBar({ from: 0, to: 30 });
  await cutScreens();
  await pause(2500);
  expect(readNotes()).toEqual(['cut failed: Main']);
  await expect.poll(readNotes).toEqual([]);
  expect(findSwitchObstacle('cut')).toBeDefined();
});

test('a take shows its progress, and is not said to have failed when a device is silent', async () => {
  const { service } = await startLiveSwitching();
  const take = takeWithProjectEffect();
  await expect.poll(readNotes).toEqual(['take working: Main']);
  forgetOutcomes();
  expect(readNotes()).toEqual(['take working: Main']);
  await take;
  expect(readNotes()).toEqual([]);

  service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/take' });
  await takeWithProjectEffect();
  expect(readNotes()).toEqual(['take unconfirmed: Main']);
  forgetOutcomes();
  expect(readNotes()).toEqual([]);
});

test('what got no answer is not said to have failed, and nothing is said once it proves done', async () => {
  const { service } = await startLiveSwitching();
  const endpoint = 'POST vexhub/screen/ftb';
  service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
  expect(await applyScreenFtb(OnOff.on)).toBe(true);
  expect(readNotes()).toEqual([]);
  service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
  expect(await applyScreenFtb(OnOff.off)).toBe(false);
  expect(readNotes()).toEqual(['unblack unconfirmed: Main']);
  // It covers layers.
  await expect.poll(readNotes, { timeout: 10_000 }).toEqual([]);
});
