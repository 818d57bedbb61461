// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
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
  act(() => list('Preset 1'));
  expect(field.value).toBe('Preset 2');

  fireEvent.change(field, { target: { value: 'Encore' } });
  act(() => list('Preset 1', 'Encore'));
  expect(field.value).toBe('Encore');
});
