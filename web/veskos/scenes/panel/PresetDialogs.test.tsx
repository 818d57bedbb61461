// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import type { SceneInfo } from '../../device/presets/presetList';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { presetsAtom } from '../list/presets';
import { PresetDialogs } from './PresetDialogs';
import { presetDialogAtom } from './presetDialog';

beforeAll(() => setPageLanguage(LocaleId.enUS));

const list = (guid: string) => {
  const share = { sn: 'A', guid, serial: 1, name: 'Film' } as SceneInfo;
  presetsAtom.set([{ serial: 1, name: 'Film', currentRegion: RegionUsage.none, sceneInfoList: [share] }]);
};

test('a preset that someone saves over while its deletion is asked about stays, and the dialog says so', async () => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  list('old');
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'delete', serials: [1] }));
  act(() => list('new'));
  fireEvent.click(screen.getByRole('button', { name: /^delete/i }));
  expect(await screen.findByText(/deleted or replaced/)).toBeTruthy();
  expect(presetsAtom.get()).toHaveLength(1);
});
