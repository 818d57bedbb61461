import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { A, select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { saveLayerPresetFromSelection } from '../../layers/presets/saveLayerPreset';
import { SaveLayerPreset } from './SaveLayerPreset';

vi.mock('../../layers/presets/saveLayerPreset', { spy: true });

afterEach(cleanup);

test('a preset that is saved with Enter under the proposed name is no duplicate of itself', async () => {
  await startLiveLayers();
  setPageLanguage(LocaleId.enUS);
  select('Keynote');
  const onSaved = vi.fn();
  const props = { sn: A, layers: [shown('Keynote')], presets: [], onSaved };
  const { container } = render(<SaveLayerPreset {...props} />, { wrapper: PageLanguageProvider });
  const field = container.querySelector('input') ?? expect.unreachable();
  const proposed = field.value;
  act(() => field.focus());
  await act(async () => fireEvent.keyDown(field, { key: 'Enter' }));
  await expect.poll(() => onSaved).toHaveBeenCalled();
  expect([field.value === proposed, container.querySelector('.flaw')]).toEqual([false, null]);
});

test('the name of the next preset can be typed while the first one is being saved', async () => {
  await startLiveLayers();
  setPageLanguage(LocaleId.enUS);
  let answer = () => {};
  vi.mocked(saveLayerPresetFromSelection).mockReturnValue(
    new Promise((resolve) => {
      answer = () => resolve(undefined);
    }),
  );
  const onSaved = vi.fn();
  const props = { sn: A, layers: [shown('Keynote')], presets: [], onSaved };
  const { container } = render(<SaveLayerPreset {...props} />, { wrapper: PageLanguageProvider });
  const field = container.querySelector('input') ?? expect.unreachable();
  const type = (value: string) => fireEvent.change(field, { target: { value } });
  type('One');
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(saveLayerPresetFromSelection).toHaveBeenCalledWith(expect.objectContaining({ name: 'One' }));
  type('Two');
  await act(async () => answer());
  expect([onSaved.mock.calls.length, field.value]).toEqual([1, 'Two']);
});
