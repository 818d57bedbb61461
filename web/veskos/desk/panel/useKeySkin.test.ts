import { expect, onTestFinished, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { chooseSkin, getSkinData, keySkinAtom, watchKeySkin } from './useKeySkin';

const CHOICE = 'PUT vexhub/video-station/system/key-skin';

test('the key panels have the chosen skin, and the old one again when it was refused', async () => {
  const { service } = await connectPage();
  expect(await chooseSkin(4)).toBeUndefined();
  expect([keySkinAtom.get().current, service.state.consoleSystem.keySkinId]).toEqual([4, 4]);

  service.faults.add({ kind: 'refusal', code: 7, endpoint: CHOICE, times: 1 });
  const answer = chooseSkin(2);
  expect(keySkinAtom.get().current).toBe(2);
  expect(await answer).toMatchObject({ code: 7 });
  expect(keySkinAtom.get().current).toBe(4);

  service.faults.add({ kind: 'refusal', code: 7, endpoint: CHOICE, times: 2 });
  await Promise.all([chooseSkin(2), chooseSkin(3)]);
  expect(keySkinAtom.get().current).toBe(4);
});

test('the second screen of the console takes on a skin that was chosen on the first', async () => {
  const { service } = await connectPage();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  onTestFinished(watchKeySkin());
  service.happen(({ state }) => {
    state.consoleSystem.keySkinId = 3;
  });
  vi.advanceTimersByTime(3000);
  await expect.poll(() => keySkinAtom.get().current).toBe(3);
});

test('the old skin that is read during a choice does not take its place', async () => {
  const { service } = await connectPage();
  vi.spyOn(ConfigManage.getInstance(), 'getExpandCfg').mockReturnValue({ IsNormalScreen: false } as never);
  service.faults.add({ kind: 'delay', delayMs: 50, endpoint: CHOICE, times: 1 });
  await Promise.all([chooseSkin(5), getSkinData()]);
  expect([keySkinAtom.get().current, service.state.consoleSystem.keySkinId]).toEqual([5, 5]);
});

test('of two quick choices the console keeps the last', async () => {
  const { service } = await connectPage();
  service.faults.add({ kind: 'delay', delayMs: 50, endpoint: CHOICE, times: 1 });
  await Promise.all([chooseSkin(2), chooseSkin(3)]);
  expect([keySkinAtom.get().current, service.state.consoleSystem.keySkinId]).toEqual([3, 3]);
});
