import { expect, test } from 'vitest';
import { A, B, MAIN, startLiveLayers } from '../../../../tests/support/liveLayers';
import { changeField, resetField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { ScreenType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listMemberShares } from '../model/memberShares';
import { useScreenStore } from '../stores/screenStore';
import { getGammaRange, screenColourSection } from './imageQuality';

function listShares(find = ({ guid }: ScreenRecord) => guid === MAIN) {
  const state = useScreenStore.getState();
  const screen = state.allScreen.find(find);
  return screen ? listMemberShares(state, screen) : [];
}

test('the picture of a screen is the same on both devices, with the gamma as the devices store it', async () => {
  const { device, service, toasts } = await startLiveLayers();
  const heldBy = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.imageQuality;
  const read = (path: string) => readFields(screenColourSection, listShares()).find(({ field }) => field.path === path);
  const gamma = read('gamma') ?? expect.unreachable();
  expect(gamma).toMatchObject({ min: 0.2, max: 5, step: 0.01, value: 1, default: 1, obstacle: undefined });
  expect(read('colorTemperature.quickAdjust.value')).toBeUndefined();

  const { setting } = screenColourSection;
  const set = (shown: number) => setting.set(listShares(), changeField(gamma.field, shown) ?? expect.unreachable());
  expect(await set(2.2)).toBe(true);
  expect([A, B].map((sn) => heldBy(sn)?.gamma)).toEqual([220, 220]);
  expect(read('gamma')).toMatchObject({ value: 2.2, mixed: false });

  service.faults.add({ kind: 'refusal', endpoint: 'PUT screen/image-quality', code: ReplyCode.badParameter, times: 1 });
  expect(await set(3)).toBe(false);
  expect(toasts).toHaveLength(1);
  expect(read('gamma')?.value).toBe(2.2);
  expect(await setting.set(listShares(), resetField(screenColourSection, gamma.field))).toBe(true);
  expect([A, B].map((sn) => heldBy(sn)?.gamma)).toEqual([100, 100]);
});

test('an LED screen has a colour temperature too', async () => {
  await startLiveLayers();
  const wall = listShares(({ type }) => type === ScreenType.LED);
  const fields = readFields(screenColourSection, wall);
  expect(fields.at(-1)).toMatchObject({ min: 2000, max: 10_000, step: 100, value: 6500, suffix: 'K' });
});

test('a device in eye saver mode keeps its colours', async () => {
  const { service } = await startLiveLayers();
  const readObstacles = () => readFields(screenColourSection, listShares()).map(({ obstacle }) => obstacle);
  expect(readObstacles()).not.toContain('screen-eye-care-on');
  service.cause(A, 'screenPicture', { guid: MAIN, imageQuality: { eyeCare: 1 } });
  await expect.poll(() => new Set(readObstacles())).toEqual(new Set(['screen-eye-care-on']));
  expect(await screenColourSection.setting.set(listShares(), (old) => ({ ...old, hue: 20 }))).toBe(false);
});

test('a picture that is described without a gamma has none', () => {
  expect(getGammaRange(undefined)).toEqual({ min: 0.2, max: 5, step: 0.01, defaultValue: 1, support: false });
});
