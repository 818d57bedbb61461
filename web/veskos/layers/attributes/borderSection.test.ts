import { expect, test } from 'vitest';
import { shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { ModelId } from '../../foundation/enums/device';
import { LayerBorderType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';
import type { LayerBorder } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { borderSection } from './borderSection';

const { HARD_OUT, SOFT } = LayerBorderType;

const withBorder = (name: string, border: Partial<LayerBorder>, size = { width: 400, height: 300 }): EditorLayer => {
  const layer = shown(name);
  return { ...layer, window: { ...layer.window, ...size }, border: { ...layer.border, enable: OnOff.on, ...border } };
};

const read = (...layers: EditorLayer[]) =>
  Object.fromEntries(readFields(borderSection, layers).map((state) => [state.unique, state]));

test('the border offers what all selected layers and their models allow', async () => {
  await startLiveLayers();
  const small = withBorder('Panel', { size: { hWidth: 9, vWidth: 4 } }, { width: 401, height: 120 });
  const { type, borerWidth, borerHeight, color } = read(withBorder('Keynote', {}), small);
  expect(shown('Keynote').border.type).toBe(HARD_OUT);
  expect(type?.options?.map(({ value }) => value)).toEqual([1, 3, 4, 5, 6]);
  expect([borerWidth, borerHeight]).toMatchObject([
    { min: 0, max: 200, value: 4, mixed: true, default: 4, isBindable: true },
    { min: 0, max: 60, mixed: false },
  ]);
  expect(color).toMatchObject({ obstacle: undefined, mixed: false });
  expect(read(withBorder('Keynote', { type: SOFT })).color).toMatchObject({
    value: { R: 50, G: 50, B: 50 },
    obstacle: 'border-soft-color',
  });

  const { sn } = small;
  currentDeviceManager()?.changeDeviceSection(
    sn,
    DeviceStoreKey.baseInfo,
    (device) => device && { ...device, modelId: ModelId.Yorv2 },
  );
  expect(read(withBorder('Keynote', {}), small).type?.options).toEqual([]);
});

test('widths are in the physical units of the screen, and never beyond what the device allows', async () => {
  await startLiveLayers();
  const physicalSize = { enable: OnOff.on, width: 0, height: 0, scale: { width: 0.5, height: 2 } };
  useEditorStore.setState(({ screenListModel }) => ({
    screenListModel: screenListModel.map((screen) => ({ ...screen, physicalSize })),
  }));
  const layer = withBorder('Keynote', {}, { width: 510, height: 300 });
  const { borerWidth, borerHeight } = read(layer);
  expect([borerWidth, borerHeight]).toMatchObject([
    { max: 127, value: 2 },
    { max: 300, value: 8 },
  ]);
  const change = borerWidth && changeField<EditorLayer, LayerBorder>(borerWidth.field, borerWidth.max);
  expect(change?.(layer.border, layer).size).toEqual({ hWidth: 254, vWidth: 4 });
});
