import { expect, onTestFinished, test, vi } from 'vitest';
import { makeOsdComponent, OSD_CONTENTS } from '../../../../../simulator/model/layers/osdComponents';
import { rect } from '../../../../../tests/support/rect';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { followOsdTicks, osdTickAtom } from './osdTicks';

test('a moving text goes on while a drag changes the layers all the time', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ticker = makeOsdComponent(1, OSD_CONTENTS.ticker('Word'), rect(0, 0, 300, 100));
  const layer = {
    ...{ sn: 'A', layerId: 1, enable: OnOff.on, layerIdObj: { screenGuid: 'Wall' } },
    source: { general: { sourceId: 1, sourceType: LayerSourceType.textOSD } },
    osd: { osdInfo: { text: { components: [ticker] } } },
  } as unknown as EditorLayer;
  useEditorStore.setState({ viewScreenList: ['Wall'], layerList: [layer] });
  onTestFinished(followOsdTicks());

  const before = osdTickAtom.get();
  for (let frame = 0; frame < 60; frame++) {
    useEditorStore.setState({ layerList: [{ ...layer }] });
    vi.advanceTimersByTime(16);
  }
  expect(osdTickAtom.get() - before).toBeGreaterThan(20);
});
