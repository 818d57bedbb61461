// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { failedReply } from '../../api/client/serviceReply';
import type { AggregatedPreset, SceneInfo } from '../../device/presets/presetList';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { deleteScenes } from '../list/changePresets';
import { presetsAtom } from '../list/presets';
import { createPresetForm } from '../save/presetForm';
import { savePreset } from '../save/savePreset';
import { PresetDialogs } from './PresetDialogs';
import { presetDialogAtom } from './presetDialog';

vi.mock('../list/notePreset', async (original) => ({
  ...(await original<object>()),
  isOwnSave: ({ sceneInfoList }: AggregatedPreset) => sceneInfoList.some(({ guid }) => guid === 'own'),
}));
vi.mock('../list/changePresets', async (original) => {
  const real = await original<{ deleteScenes: typeof deleteScenes }>();
  return { ...real, deleteScenes: vi.fn(real.deleteScenes) };
});
vi.mock('../save/savePreset', async (original) => ({ ...(await original<object>()), savePreset: vi.fn() }));
vi.mock('../save/presetForm', async (original) => {
  const real = await original<{ createPresetForm: typeof createPresetForm }>();
  return { ...real, findContentFlaw: () => undefined, createPresetForm: vi.fn(real.createPresetForm) };
});

beforeAll(() => setPageLanguage(LocaleId.enUS));

const list = (guid: string, detail?: SceneInfo['detail'], name = 'Film') => {
  const share = { sn: 'A', guid, serial: 1, name, screens: [], detail } as unknown as SceneInfo;
  presetsAtom.set([{ serial: 1, name, currentRegion: RegionUsage.none, sceneInfoList: [share] }]);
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

test('a question about presets of which some were deleted goes on about the others', async () => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  const presets = ['Film', 'Wing'].map(
    (name, serial) => ({ serial, name, sceneInfoList: [] }) as unknown as AggregatedPreset,
  );
  presetsAtom.set(presets);
  vi.mocked(deleteScenes).mockImplementationOnce(async () => {
    presetsAtom.set(presets.slice(0, 1));
    return 'B: offline';
  });
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'delete', serials: [0, 1] }));
  expect(screen.getByText('Film, Wing')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: /^delete/i }));
  expect(await screen.findByText('Film')).toBeTruthy();
});

test('a new preset that gets the serial of the one to rename keeps its name', () => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  list('old');
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'rename', serial: 1 }));
  const ok = screen.getByRole<HTMLButtonElement>('button', { name: /confirm|ok/i });
  expect(ok.disabled).toBe(false);
  act(() => list('new'));
  expect([ok.disabled, ok.title]).toEqual([true, expect.stringMatching(/deleted or replaced/)]);
});

test('a rename without a typed name leaves the one that others have given the preset meanwhile', () => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  list('old');
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'rename', serial: 1 }));
  const field = screen.getByRole<HTMLInputElement>('textbox');
  act(() => list('old', undefined, 'Movie'));
  expect(field.value).toBe('Movie');
  fireEvent.change(field, { target: { value: 'Finale' } });
  act(() => list('old', undefined, 'Trailer'));
  expect(field.value).toBe('Finale');
});

test('a new preset that gets the serial of the one to save over is not overwritten', () => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  onTestFinished(() => void vi.mocked(savePreset).mockClear());
  list('old');
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'save', serial: 1 }));
  expect(screen.getByRole('button', { name: /overwrite/i })).toBeTruthy();
  act(() => list('new'));
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  expect(vi.mocked(savePreset).mock.lastCall).toMatchObject([{ name: 'Preset 1' }, { serial: undefined }]);
});

test('what one device has refused to save over a preset can be tried again, though another device has taken it', async () => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  onTestFinished(() => void vi.mocked(savePreset).mockReset());
  vi.mocked(savePreset).mockImplementation(async () => {
    list('own');
    return failedReply('refused');
  });
  list('old');
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'save', serial: 1 }));
  for (let count = 0; count < 2; count++)
    await act(async () => void fireEvent.click(screen.getByRole('button', { name: /overwrite/i })));
  const target = { serial: 1 };
  expect(vi.mocked(savePreset).mock.calls).toMatchObject([
    [{ name: 'Film' }, target],
    [{ name: 'Film' }, target],
  ]);
  // Another console saves over it, under the same name.
  act(() => list('theirs'));
  expect(screen.queryByRole('button', { name: /overwrite/i })).toBeNull();
});

test.each([
  ['was refused', { ...failedReply('refused'), code: 8257 }, /busy|refused/i],
  ['has sent nothing', 'The T-bar is mid-way.', /mid-way/],
])('a save that %s is not tried again over what another console has saved meanwhile', async (_, failure, told) => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  onTestFinished(() => void vi.mocked(savePreset).mockReset());
  vi.mocked(savePreset).mockResolvedValue(failure);
  list('old');
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'save', serial: 1 }));
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: /overwrite/i })));
  expect(screen.getByText(told)).toBeTruthy();
  act(() => list('theirs'));
  expect(screen.queryByRole('button', { name: /overwrite/i })).toBeNull();
});

test('a key of the desk that is pressed while another one gets its preset gets one too', async () => {
  onTestFinished(cleanup);
  const answers: (() => void)[] = [];
  vi.mocked(savePreset).mockImplementation(() => new Promise((resolve) => void answers.push(() => resolve(undefined))));
  const readKeys = () => vi.mocked(savePreset).mock.calls.map(([, target]) => target.key?.keyPosition);
  const press = (keyPosition: number) =>
    act(() => presetDialogAtom.set({ kind: 'save', key: { keyPosition, habitId: 1, projectId: 'P' } }));
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  press(3);
  press(3);
  press(5);
  expect(readKeys()).toEqual([3]);
  await act(async () => answers[0]?.());
  expect(readKeys()).toEqual([3, 5]);
  press(5);
  await act(async () => answers[1]?.());
  expect([readKeys(), presetDialogAtom.get()]).toEqual([[3, 5], undefined]);
});

test.each([
  ['that becomes known only after the question', 1],
  ['a key of the desk names the preset in the open dialog', undefined],
])('an overwritten preset goes without what it did not hold, also when %s', (_, serial) => {
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  const propose = vi.mocked(createPresetForm);
  const form = propose(undefined);
  onTestFinished(() => void propose.mockReset());
  propose.mockImplementation((old) => ({ ...form, omittedParams: old?.sceneInfoList[0]?.detail ? ['1-1-3'] : [] }));
  list('old');
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  act(() => presetDialogAtom.set({ kind: 'save', serial }));
  act(() => list('old', {} as SceneInfo['detail']));
  act(() => presetDialogAtom.set({ kind: 'save', serial: 1 }));
  fireEvent.click(screen.getByRole('button', { name: /overwrite/i }));
  expect(vi.mocked(savePreset).mock.lastCall?.[0]).toMatchObject({ name: 'Film', omittedParams: ['1-1-3'] });
});
