/*
 * Tests the KVM panel against the service of a live console, while presets are changed through the
 * endpoint functions, past the panel, as another console would do it. The tests set the connection
 * atom by hand, because the panel reads its presets again when the connection returns. Each waits
 * for the cards to appear before it goes on, since the first reading is asynchronous.
 */
import { openReply } from '../../../api/changes/openReply';
import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { failedReply, isSuccess } from '../../../api/client/serviceReply';
import { deleteMediaKvmPreset, getMediaKvmPreset, postMediaKvmPreset } from '../../../api/endpoints/videoStation';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { KvmSettingsPanel } from './KvmSettingsPanel';

afterEach(cleanup);

test('a preset that was deleted elsewhere loses its tick, also for a new one with the same id', async () => {
  const { service } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  // An existing preset serves as the pattern for new ones. Its id is left out, since the service
  // assigns one.
  const [{ id: _, ...settings } = expect.unreachable()] = service.state.kvm.presets;
  const addElsewhere = async () => {
    const reply = openReply(await postMediaKvmPreset({ ...settings, name: 'Second', active: OnOff.off }));
    return isSuccess(reply) ? reply.data.id : expect.unreachable();
  };
  const readAgain = async () => {
    const before = serviceConnectionAtom.get();
    // Each state has an act of its own, so that the panel takes in the loss before the connection
    // returns.
    await act(async () => serviceConnectionAtom.set({ state: 'lost' }));
    await act(async () => serviceConnectionAtom.set(before));
  };
  const id = await addElsewhere();
  render(<KvmSettingsPanel />, { wrapper: PageLanguageProvider });
  await screen.findByRole('article', { name: 'Second' });
  fireEvent.click(document.querySelector('[data-command=edit-kvm]') ?? expect.unreachable());
  const findTick = () => screen.findByRole<HTMLInputElement>('checkbox', { name: 'Second' });
  fireEvent.click(await findTick());
  expect((await findTick()).checked).toBe(true);

  // Deleting with the panel's own button would also end edit mode and with it the ticks, so the
  // endpoint is called directly.
  await deleteMediaKvmPreset([id]);
  await readAgain();
  await expect.poll(() => screen.queryByRole('article', { name: 'Second' })).toBeNull();
  // The service gives the freed id out again. A tick remembered by id alone would therefore pass
  // to the new preset.
  expect(await addElsewhere()).toBe(id);
  await readAgain();
  // The panel is still in edit mode here, so the checkbox exists and only its tick is gone.
  expect((await findTick()).checked).toBe(false);
});

test('what has changed during a restart of the service is read once it answers again', async () => {
  const { service } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const [{ id: _, ...settings } = expect.unreachable()] = service.state.kvm.presets;
  render(<KvmSettingsPanel />, { wrapper: PageLanguageProvider });
  await screen.findAllByRole('article');
  await act(async () => serviceConnectionAtom.set({ state: 'lost' }));
  await postMediaKvmPreset({ ...settings, name: 'Second', active: OnOff.off });
  // The refusal applies to reading the presets, so a reading that is started too early gets no
  // list.
  service.faults.add({ kind: 'refusal', endpoint: 'GET vexhub/media/kvm-preset', code: 4711 });
  await act(async () => serviceConnectionAtom.set({ state: 'refused', failure: failedReply() }));
  // Proves that the presets cannot be read in this state, so the new card below must come from a
  // reading after the connection is back.
  expect(isSuccess(await getMediaKvmPreset())).toBe(false);
  service.faults.clear();
  await act(async () => serviceConnectionAtom.set({ state: 'connected' }));
  await screen.findByRole('article', { name: 'Second' });
});
