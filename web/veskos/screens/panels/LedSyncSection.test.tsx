import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { A } from '../../../../tests/support/showBench';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { LedSyncSection } from './LedSyncSection';

const BOX = 'SIM25116A';

afterEach(cleanup);

test('a phase that one device of the screen has refused can be applied again as it is', async () => {
  const { service, device, toasts } = await startLiveScreens();
  await setPageLanguage(LocaleId.enUS);
  const wall = findScreen(`${BOX}-1`) ?? expect.unreachable();
  render(<LedSyncSection screen={{ ...wall, snList: [BOX, A] }} />, { wrapper: PageLanguageProvider });
  const readPixels = () =>
    [BOX, A].map((sn) => (device(sn).genlockInfo.genlock.phase as { pixel?: number } | undefined)?.pixel);
  const findApply = () => page.getByRole<HTMLButtonElement>('button', { name: /Apply$/ });
  const [pixel = expect.unreachable()] = page.getAllByRole('spinbutton');
  pixel.focus();
  fireEvent.change(pixel, { target: { value: '5' } });
  fireEvent.blur(pixel);
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'PUT screen/genlock', sn: A, times: 1 });
  fireEvent.click(findApply());
  await expect.poll(() => toasts).toHaveLength(1);
  expect(readPixels()).toEqual([5, undefined]);
  // The button takes no click until the first one is over.
  const applyAgain = () => {
    fireEvent.click(findApply());
    return readPixels();
  };
  await expect.poll(applyAgain).toEqual([5, 5]);
  await expect.poll(() => findApply().disabled).toBe(true);
});

test('an offset that is typed for one beat does not reach another one that somebody else sets', async () => {
  const { other, device } = await startLiveScreens();
  const wall = findScreen(`${BOX}-1`) ?? expect.unreachable();
  render(<LedSyncSection screen={wall} />);
  const readPixel = () => page.getAllByRole<HTMLInputElement>('spinbutton')[0]?.value;
  const [pixel = expect.unreachable()] = page.getAllByRole('spinbutton');
  pixel.focus();
  fireEvent.change(pixel, { target: { value: '5' } });
  fireEvent.blur(pixel);
  await expect.poll(readPixel).toBe('5');
  const { genlock } = device(BOX).genlockInfo;
  other('PUT screen/genlock', { sn: BOX, body: { genlock: { ...genlock, type: GenlockSourceKind.genlock } } });
  await expect.poll(readPixel).toBe('0');
});
