// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { useLayerFeatureSupport } from './layerAttrTabs';

const toLayer = (layerId: number, sourceType: LayerSourceType) =>
  ({
    sn: 'A',
    layerId,
    layerIdObj: {},
    source: { general: { sourceType } },
    cutId: layerId + 1,
    cutFill: { enable: OnOff.on },
  }) as unknown as EditorLayer;

test('key frames come and go with the source of the cut layer, while the fill layer stays selected', () => {
  const fill = toLayer(1, LayerSourceType.input);
  const cutTo = (sourceType: LayerSourceType) =>
    act(() => useEditorStore.setState({ layerList: [fill, toLayer(2, sourceType)] }));
  useEditorStore.setState({ selectedLayerData: [fill] });
  cutTo(LayerSourceType.input);
  const { result } = renderHook(useLayerFeatureSupport);
  expect(result.current.canKeyFrame).toBe(true);
  cutTo(LayerSourceType.BKG);
  expect(result.current.canKeyFrame).toBe(false);
  cutTo(LayerSourceType.input);
  expect(result.current.canKeyFrame).toBe(true);
});
