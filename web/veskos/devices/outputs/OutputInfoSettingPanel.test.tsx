/*
 * Checks the button that resets the HDR values of an output, against the simulated service. An
 * output that a screen uses must have it disabled. For a free one the test changes a value in the
 * device, clicks, and compares with the copy taken before, while a delayed answer shows whether
 * the page gets covered.
 */
import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { createGlobalLoading, GLOBAL_LOADING_SHOW_DELAY_MS } from '../../api/loading/pendingLoading';
import { findInterface } from '../../device/timing/connectorLabel';
import { LocaleId } from '../../foundation/messages/localeId';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { OutputInfoSettingPanel } from './OutputInfoSettingPanel';

const FREE = 105;

afterEach(cleanup);

/**
 * Fails the test if the device has no such interface. The button is found by its English name, so
 * the language has to be set before this is called.
 */
function draw(interfaceId = 0): HTMLButtonElement {
  const record = { ...(findInterface(A, interfaceId) ?? expect.unreachable()), sn: A };
  const { getByRole } = render(<OutputInfoSettingPanel record={record} />, { wrapper: PageLanguageProvider });
  return getByRole('button', { name: 'Reset the HDR parameters' }) as HTMLButtonElement;
}

test('a free output gets its HDR values back while the page stays free, and one of a screen does not', async () => {
  setPageLanguage(LocaleId.enUS);
  const { send, device, service } = await startLiveConsole();
  const used = readDeviceScreenList(A).flatMap(({ mosaic }) => mosaic.outputs.map(({ interfaceId }) => interfaceId));
  expect(draw(used[0]).disabled).toBe(true);
  // The queries search the whole document, so a panel left from the first drawing would give two
  // buttons of the same name.
  cleanup();

  const readHdr = () => device(A).interfaceList.find(({ interfaceId }) => interfaceId === FREE)?.hdr;
  // A copy, so that the change sent next cannot alter the expected values too.
  const before = structuredClone(readHdr()) ?? expect.unreachable();
  send(A, 'PUT interface/hdr', [{ interfaceId: FREE, hdr: { ...before, sdr: { gamma: 3.5 } } }]);
  expect(readHdr()?.sdr.gamma).toBe(3.5);

  const overlay = createGlobalLoading();
  // The answer comes 500 ms after the overlay would be due. The check takes place 200 ms after
  // that moment, so the request is still open for about 300 ms.
  const delayMs = GLOBAL_LOADING_SHOW_DELAY_MS + 500;
  service.faults.add({ kind: 'delay', delayMs, endpoint: 'PUT interface/reset/hdr', times: 1 });
  draw(FREE).click();
  await setTimeout(GLOBAL_LOADING_SHOW_DELAY_MS + 200);
  expect(overlay.isConnected).toBe(false);
  // The reset is done only when the delayed answer has come, so the values are polled.
  await expect.poll(readHdr).toEqual(before);
});
