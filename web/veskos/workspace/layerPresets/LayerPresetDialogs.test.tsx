import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { B, startLiveLayers } from '../../../../tests/support/liveLayers';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { filterLayerPresetList } from '../../layers/presets/layerPresetList';
import { EditLayerPresetDialog } from './LayerPresetDialogs';

afterEach(cleanup);

test('a new colour of a preset leaves the name that another console has given it meanwhile', async () => {
  const { device, send } = await startLiveLayers();
  setPageLanguage(LocaleId.enUS);
  await expect.poll(() => filterLayerPresetList(B)).toHaveLength(1);
  const [preset = expect.unreachable()] = filterLayerPresetList(B);
  const onClose = vi.fn();
  const view = render(<EditLayerPresetDialog preset={preset} onClose={onClose} />, { wrapper: PageLanguageProvider });
  const { sn: _, ...theirs } = preset;
  send(B, 'PUT layers/layer-preset/apply-modify', [{ ...theirs, general: { ...theirs.general, name: 'Guests' } }]);

  const colour = view.baseElement.querySelector('.label-colors [aria-pressed=false]') ?? expect.unreachable();
  fireEvent.click(colour);
  fireEvent.click(view.getByRole('button', { name: 'Save' }));
  await expect.poll(() => onClose).toHaveBeenCalled();
  const { general } = device(B).layerPresetList[0] ?? expect.unreachable();
  expect(general.name).toBe('Guests');
  expect(general.labelColor).not.toEqual(preset.general.labelColor);
});
