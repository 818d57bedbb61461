import '../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Seeded, startLivePresets } from '../../../tests/support/livePresets';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { getScreenLayers } from '../device/layerRules/layerLookup';
import { RegionFlag } from '../foundation/enums/deviceData';
import { LocaleId } from '../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../foundation/ui/PageLanguage';
import { activateScreen } from '../layers/actions/activateScreen';
import { presetsAtom } from '../scenes/list/presets';
import { areNotesShownAtom } from '../scenes/switching/actionNotes';
import { setScreenPgmEdit } from '../scenes/switching/pgmEdit';
import { cutScreens } from '../scenes/switching/switchScreens';
import { useScreenStore } from '../screens/stores/screenStore';
import { HOLD_MS } from '../sync/sending/StateRequests';
import { DeleteQuestion } from '../workspace/switching/DeleteQuestion';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

afterEach(cleanup);

async function startDesk() {
  const live = await startLivePresets();
  live.desk.connect();
  await expect.poll(() => live.desk.readLitKeys('presets')).toHaveProperty('Opening');
  await setPageLanguage(LocaleId.enUS);
  render(<DeleteQuestion />, { wrapper: PageLanguageProvider });
  const ask = () => screen.findByRole('alert', undefined, { timeout: 3000 });
  return {
    ...live,
    readSent: () =>
      ['preset/delete', 'screen/normal-delete', 'screen/super-delete'].flatMap((path) =>
        live.readSent(`POST vexhub/${path}` as never),
      ),
    async holdDelete(area: 'presets' | 'screens' | 'layers', label: string) {
      live.desk.hold('functions', 'DEL');
      live.desk.press(area, label);
      return (await ask()).textContent;
    },
    click: (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name }))),
  };
}

test('a key after DEL was held too long deletes no preset before the operator agrees, and only those that it named', async () => {
  const { desk, other, holdDelete, click, readSent } = await startDesk();
  expect(await holdDelete('presets', 'Opening')).toContain('these 6 presets? 1 Opening, 2 Keynote, 3 Panel');
  await click('Cancel');
  expect([screen.queryByRole('alert'), readSent()]).toEqual([null, []]);

  await holdDelete('presets', 'Opening');
  await act(async () => desk.press('functions', 'DEL'));
  await expect.poll(() => screen.queryByRole('alert')).toBeNull();
  desk.press('functions', 'DEL');

  await holdDelete('presets', 'Opening');
  const kind = { type: 1, loadType: 1, sourceRegion: RegionFlag.PVW } as const;
  const create = (serial: number, name: string) =>
    other('POST vexhub/preset/create', {
      body: [A, B].map((sn) => ({ sn, data: { ...kind, serial, name, screens: [{ guid: MAIN, layers: [] }] } })),
    });
  create(Seeded.film, 'Outro');
  create(77, 'Encore');
  await expect.poll(() => screen.getByRole('alert').textContent).toContain('these 5 presets?');
  expect(screen.getByRole('alert').textContent).not.toMatch(/Film|Outro|Encore/);
  await click('Delete');
  await expect.poll(() => presetsAtom.get().map(({ name }) => name)).toEqual(['Outro', 'Encore']);
});

test('a key that would delete all screens first names them, and those on air', async () => {
  const { holdDelete, click, readSent } = await startDesk();
  const names = () => useScreenStore.getState().screenList.map(({ name }) => name);
  const text = await holdDelete('screens', 'Main');
  expect(text).toContain('these 2 screens? Main, Confidence');
  expect(text).toContain('On air: Main, Confidence.');
  expect([names(), readSent()]).toEqual([expect.arrayContaining(['Main', 'Confidence']), []]);
  await click('Take off air and delete');
  await expect.poll(names).not.toContain('Main');
  expect(names()).not.toContain('Confidence');
});

test('a key that would clear a region on air asks first, and no more once its layers have gone', async () => {
  const { desk, service, holdDelete, click, toasts } = await startDesk();
  await setScreenPgmEdit(MAIN, true);
  const listOnAir = () =>
    [A, B].flatMap((sn) =>
      getScreenLayers(MAIN, service.state.devices[sn]?.layerList, [RegionFlag.PGM]).filter(({ enable }) => enable),
    );
  const before = listOnAir();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PGM });
  const [name = ''] = before.map(({ general }) => general.name);
  await expect.poll(() => desk.read().keys.layers.map(({ label }) => label)).toContain(name);
  const text = await holdDelete('layers', name);
  expect(text).toContain(`Main · PGM: ${before.map(({ general }) => general.name).join(', ')}`);
  expect(text).toContain('on air, and this cannot be undone');
  expect(listOnAir()).toEqual(before);

  await act(() => cutScreens());
  await expect.poll(() => screen.queryByRole('alert')).toBeNull();
  await expect.poll(() => desk.read().keys.layers.map(({ label }) => label)).toContain('Keynote');
  // A key that was held may have gone down before the desk got the new layers.
  await setTimeout(HOLD_MS);
  await holdDelete('layers', 'Keynote');
  await click('Delete');
  await expect.poll(listOnAir).toEqual([]);
  expect(toasts).toEqual([]);
});

test('on other pages the question stands at their edge, and not twice beside the switching block', async () => {
  const { holdDelete } = await startDesk();
  await holdDelete('presets', 'Opening');
  render(<DeleteQuestion isElsewhere />, { wrapper: PageLanguageProvider });
  expect(screen.getAllByRole('alert')).toHaveLength(2);
  act(() => areNotesShownAtom.set(true));
  expect(screen.getAllByRole('alert')).toHaveLength(1);
  act(() => areNotesShownAtom.set(false));
});
