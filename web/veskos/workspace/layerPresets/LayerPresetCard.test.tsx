import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { A, select, startLiveLayers } from '../../../../tests/support/liveLayers';
import { filterLayerPresetList } from '../../layers/presets/layerPresetList';
import { LayerPresetCard } from './LayerPresetCard';

test('a preset that is still being applied to one layer can be pressed for the next', async () => {
  const { readSent } = await startLiveLayers();
  onTestFinished(cleanup);
  await expect.poll(() => filterLayerPresetList(A)).toHaveLength(2);
  const preset = filterLayerPresetList(A).at(-1) ?? expect.unreachable();
  const { getAllByRole } = render(<LayerPresetCard preset={preset} onEdit={() => {}} onDelete={() => {}} />);
  const press = () => fireEvent.click(getAllByRole('button')[0] ?? expect.unreachable());
  act(() => void select('Keynote'));
  press();
  press();
  act(() => void select('Presenter'));
  press();
  await expect.poll(() => readSent('PUT layers/layer-preset/apply')).toHaveLength(2);
});
