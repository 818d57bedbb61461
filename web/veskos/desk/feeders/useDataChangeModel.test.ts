// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useDataChangeModel } from './useDataChangeModel';

test('writes between two renders do not undo each other', () => {
  const { result } = renderHook(useDataChangeModel);
  const { setterLayers, setterAllData, getter } = result.current;
  // No render happens between these calls, so a setter that started from the drawn data would lose
  // layerList at the second write.
  act(() => {
    setterLayers({ layerList: [1] });
    setterLayers({ mvrLayerList: [2] });
    setterAllData({ cues: { cueList: [3] } });
  });
  expect(getter('layers,cues,other')).toEqual({
    layers: { layerList: [1], mvrLayerList: [2] },
    cues: { cueList: [3] },
  });
  // No argument gives all sections, while an empty string is a name that no section has.
  expect([getter(), getter('')]).toEqual([result.current.dataModal, {}]);
});
