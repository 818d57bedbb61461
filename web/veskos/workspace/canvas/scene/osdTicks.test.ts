import { expect, onTestFinished, test, vi } from 'vitest';
import { makeOsdComponent, OSD_CONTENTS } from '../../../../../simulator/model/layers/osdComponents';
import { A, shown, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { rect } from '../../../../../tests/support/rect';
import { deviceManager } from '../../../device/core/DeviceManager';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceOsdFontList } from '../../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { activeScreenGuidAtom } from '../../../layers/multiviewer/editedMultiviewer';
import { forgetScreenLayers, setScreenLayers } from '../../../layers/screenLayers';
import { followOsdTicks, osdTickAtom } from './osdTicks';
import { toCanvasLayer } from './toCanvasLayer';

test('a moving text goes on while a drag changes the layers all the time', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ticker = makeOsdComponent(1, OSD_CONTENTS.ticker('Word'), rect(0, 0, 300, 100));
  const layer = {
    sn: 'A',
    layerId: 1,
    enable: OnOff.on,
    layerIdObj: { screenGuid: 'Wall' },
    source: { general: { sourceId: 1, sourceType: LayerSourceType.textOSD } },
    osd: { osdInfo: { text: { components: [ticker] } } },
  } as unknown as EditorLayer;
  useEditorStore.setState({ viewScreenList: ['Wall'] });
  setScreenLayers('Wall', [layer]);
  onTestFinished(forgetScreenLayers);
  onTestFinished(followOsdTicks());

  const before = osdTickAtom.get();
  for (let frame = 0; frame < 60; frame++) {
    useEditorStore.setState({ layerList: [{ ...layer }] });
    vi.advanceTimersByTime(16);
  }
  expect(osdTickAtom.get() - before).toBeGreaterThan(20);
});

test('a clock goes on in a multiviewer that shows its screen', () => {
  vi.useFakeTimers({ now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  onTestFinished(() => activeScreenGuidAtom.set(undefined));
  const clock = makeOsdComponent(1, OSD_CONTENTS.clock(), rect(0, 0, 300, 100));
  const toLayer = (layerId: number, screenGuid: string, sourceType: LayerSourceType, fields = {}) =>
    ({
      sn: 'A',
      layerId,
      enable: OnOff.on,
      layerIdObj: { screenGuid },
      source: { general: { sourceId: 7, sourceType } },
      ...fields,
    }) as unknown as EditorLayer;
  const wall = { guid: 'Wall', deviceList: [{ sn: 'A', screenInfo: { screenId: 7 } }] } as unknown as ScreenRecord;
  const texts = toLayer(1, 'Wall', LayerSourceType.textOSD, { osd: { osdInfo: { text: { components: [clock] } } } });
  useEditorStore.setState({ viewScreenList: [], screenListModel: [wall] });
  setScreenLayers('Wall', [texts]);
  setScreenLayers('Multiviewer', [toLayer(2, 'Multiviewer', LayerSourceType.PGM)]);
  onTestFinished(forgetScreenLayers);
  onTestFinished(followOsdTicks());
  const countTicks = () => {
    const before = osdTickAtom.get();
    vi.advanceTimersByTime(3000);
    return osdTickAtom.get() - before;
  };
  expect(countTicks()).toBe(0);
  activeScreenGuidAtom.set('Multiviewer');
  expect(countTicks()).toBeGreaterThanOrEqual(2);
});

test('a text gets its font although the device tells its fonts after its layers', async () => {
  await startLiveLayers();
  vi.stubGlobal(
    'FontFace',
    class {
      load = async () => this;
    },
  );
  vi.stubGlobal('document', { fonts: new Set() });
  onTestFinished(() => void vi.unstubAllGlobals());
  onTestFinished(followOsdTicks());
  const fonts = readDeviceOsdFontList(A);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.osdFontList, []);

  const title = makeOsdComponent(1, OSD_CONTENTS.text('Welcome'), rect(0, 0, 300, 100));
  const texts = {
    ...shown('Keynote'),
    source: { general: { sourceId: 1, sourceType: LayerSourceType.textOSD } },
    osd: { osdInfo: { text: { components: [title] } } },
  } as unknown as EditorLayer;
  const readFamily = () => {
    const { content } = toCanvasLayer(texts);
    return content.kind === 'texts' ? content.texts[0]?.family : undefined;
  };
  expect(readFamily()).toBe('sans-serif');
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.osdFontList, [...fonts]);
  await expect.poll(readFamily).toContain('DejaVu');
});
