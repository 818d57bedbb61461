import { expect, test } from 'vitest';
import { keyOf, shown } from '../../../tests/support/liveLayers';
import { Seeded, startLivePresets } from '../../../tests/support/livePresets';
import type { EndpointName } from '../api/contract/index';
import { currentTraceId } from '../foundation/logging/traceContext';
import { deleteLayers } from '../layers/actions/deleteLayers';
import { loadPresetFromList } from './load/loadPresetFromList';
import { cutScreens } from './switching/switchScreens';

test('an edit, a load and a cut each have a trace id of their own, which their requests carry', async () => {
  const { answer } = await startLivePresets();
  expect(await deleteLayers([keyOf(shown('Presenter'))])).toBe(true);
  expect(await loadPresetFromList(Seeded.film)).toBe(true);
  expect(await cutScreens()).toBe(true);

  const readId = (name: EndpointName) =>
    answer.mock.calls.find(([command]) => command.name === name)?.[0].headers.traceid ?? '';
  const ids = (['DELETE layers', 'POST vexhub/preset/apply', 'POST vexhub/screen/cut'] as const).map(readId);
  expect(new Set(ids.filter((id) => /^\d+$/.test(id))).size, ids.join()).toBe(3);
  expect(currentTraceId()).toBe('');
});
