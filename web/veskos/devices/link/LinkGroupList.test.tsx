/*
 * Drives the rendered LinkGroupList against a console started by `startLiveConsole`, and checks
 * what the operator sees while data or answers are still under way. Each test controls the timing
 * itself: one withholds a device description, the others add a fault to the request that writes a
 * link group. The page is then used through clicks and typed text, and polls wait for the state to
 * arrive.
 */
import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { newLinkGroupAtom } from '../../device/link/linkGrouping';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { LinkGroupList } from './LinkGroupList';

const A = 'SIM30006A';

afterEach(cleanup);

test('a device can be chosen as soon as its description says that it can be linked', async () => {
  await startLiveConsole();
  const description = readDeviceXml(A);
  // The description is kept first and then taken away, so the device starts out as one that cannot
  // be chosen yet. The same text is put back further down.
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, undefined);
  // An empty list is still a request for a new group, so the editor opens on mount without a click
  // and with nobody in it.
  newLinkGroupAtom.set([]);
  render(<LinkGroupList editVisible={false} setEditVisible={() => {}} isEditable />);
  // A missing input would count as offered, since `!undefined` is true. The poll for the input
  // therefore has to come before the first check.
  const isOffered = () => !document.querySelector<HTMLInputElement>(`input[value=${A}]`)?.disabled;
  await expect.poll(() => document.querySelector(`input[value=${A}]`)).not.toBeNull();
  expect(isOffered()).toBe(false);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, description);
  await expect.poll(isOffered).toBe(true);
});

test('a late answer about one group leaves the editor of the next one open', async () => {
  const { service } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  // Holds one answer back for 500 ms, which leaves time to close the first editor and open the
  // second.
  service.faults.add({ kind: 'delay', endpoint: 'PUT node/link/group', delayMs: 500, times: 1 });
  render(<LinkGroupList editVisible={false} setEditVisible={() => {}} isEditable />, {
    wrapper: PageLanguageProvider,
  });
  const press = (name: string) => fireEvent.click(page.getByRole('button', { name }));
  const openEditor = (name: string) => {
    press('New Link group');
    fireEvent.change(page.getByRole('textbox'), { target: { value: name } });
  };
  openEditor('Stage');
  for (const box of page.getAllByRole('checkbox').slice(0, 2)) fireEvent.click(box);
  press('OK');
  for (const button of await page.findAllByRole('button', { name: 'Close' })) fireEvent.click(button);
  openEditor('Foyer');
  await expect.poll(() => document.querySelector('[data-group=Stage]')).not.toBeNull();
  // Gives the page more time after the group has appeared, so an editor that is closed or reset
  // late would fail the check below.
  await setTimeout(100);
  expect(page.getByRole('textbox')).toHaveProperty('value', 'Foyer');
});

test('a new group that is there before its answer does not take its own name and members', async () => {
  const { service } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  // The answer stays out, so `onSuccess` has not closed the editor when the new group turns up in
  // the list behind it.
  service.faults.add({ kind: 'stall', endpoint: 'PUT node/link/group', times: 1 });
  render(<LinkGroupList editVisible={false} setEditVisible={() => {}} isEditable />, {
    wrapper: PageLanguageProvider,
  });
  const press = (name: string) => fireEvent.click(page.getByRole('button', { name }));
  press('New Link group');
  fireEvent.change(page.getByRole('textbox'), { target: { value: 'Stage' } });
  for (const box of page.getAllByRole('checkbox').slice(0, 2)) fireEvent.click(box);
  press('OK');
  await expect.poll(() => document.querySelector('[data-group=Stage]')).not.toBeNull();
  expect(page.getByRole('dialog').querySelector('.flaw, [role=alert]')).toBeNull();
  expect(page.getAllByRole('checkbox', { checked: true })).toHaveLength(2);
});
