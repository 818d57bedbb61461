import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { MAIN } from '../../../../tests/support/showBench';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { TakeDirection } from '../../foundation/enums/presets';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { selectScreensForEdit } from '../../screens/model/screenSelection';
import { presetsAtom } from '../list/presets';
import { SavePresetDialog } from './SavePresetDialog';

beforeAll(() => setPageLanguage(LocaleId.enUS));

const list = (...names: string[]) =>
  presetsAtom.set(
    names.map((name, at) => ({ serial: at + 1, name, currentRegion: RegionUsage.none, sceneInfoList: [] })),
  );

test('the proposed name gives way when another preset gets it, and a typed one does not', () => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  render(<SavePresetDialog target={{}} onClose={() => {}} />, { wrapper: PageLanguageProvider });
  const field = screen.getByRole<HTMLInputElement>('textbox');
  expect(field.value).toBe('Preset 1');
  // A quick hand types over it at once.
  expect([document.activeElement, field.selectionStart, field.selectionEnd]).toEqual([field, 0, 8]);
  act(() => list('Preset 1'));
  expect(field.value).toBe('Preset 2');

  fireEvent.change(field, { target: { value: 'Encore' } });
  act(() => list('Preset 1', 'Encore'));
  expect(field.value).toBe('Encore');
});

test('the dialog says that a colleague has cut meanwhile, since another look will be saved', async () => {
  const { other } = await startLiveSwitching();
  setPageLanguage(LocaleId.enUS);
  onTestFinished(cleanup);
  selectScreensForEdit([MAIN]);
  render(<SavePresetDialog target={{}} onClose={() => {}} />, { wrapper: PageLanguageProvider });
  const CHANGED = /^The picture has changed since you opened this/;
  expect(screen.queryByText(CHANGED)).toBeNull();
  other('POST vexhub/screen/cut', {
    body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: true }],
  });
  await screen.findByText(CHANGED);
});
