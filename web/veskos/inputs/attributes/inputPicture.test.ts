import { expect, test, vi } from 'vitest';
import { A, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { B } from '../../../../tests/support/showBench';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { CutoutType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { getSourceBackup } from '../../foundation/stores/readDeviceSections';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { cutFillSetting } from '../../layers/attributes/cutFill';
import { findLayerInput, getLayerCutout } from '../../layers/lookups/layerPicture';
import { beginInputPick, inputKeyingSection, isKeyable, pickInputColour, resetInputKeying } from './inputKeying';
import { INPUT_CHANNEL_SECTIONS, inputColourSection, inputPictureSetting } from './inputPicture';

vi.mock('../../foundation/logging/logger');

type AnySection = Section<DeviceInterface, never>;

function read(interfaceId: number): DeviceInterface {
  const record = findInterface(A, interfaceId) ?? expect.unreachable();
  return { ...record, sn: A };
}

function change(section: unknown, path: string, value: unknown, interfaceId: number) {
  const { fields, setting } = section as AnySection;
  const field = fields.find((one) => one.path === path) ?? expect.unreachable();
  return setting.set([read(interfaceId)], changeField(field, value) ?? expect.unreachable());
}

test('the picture and the key of an input reach the device whole, with the gamma as it is stored there', async () => {
  const page = await startLiveLayers();
  const held = (id: number) => page.device(A).interfaceList.find(({ interfaceId }) => interfaceId === id);
  expect(await change(inputColourSection, 'gamma', 2.2, 3)).toBe(true);
  expect(await change(INPUT_CHANNEL_SECTIONS[0], 'contrast.R', 70, 3)).toBe(true);
  expect(held(3)?.imageQuality).toMatchObject({ gamma: 220, saturation: 50, contrast: { R: 70, G: 50, B: 50 } });
  const shownGamma = readFields(inputColourSection, [read(3)]).find(({ unique }) => unique === 'gamma');
  expect(shownGamma).toMatchObject({ value: 2.2, min: 0.2, max: 5 });
  await inputPictureSetting.set([read(3)], (picture) => ({ ...picture, gammaScale: 10 }));
  await change(inputColourSection, 'gamma', 1.5, 3);
  expect(held(3)?.imageQuality?.gamma).toBe(15);

  const listKeyFields = () => readFields(inputKeyingSection, [read(3)]).map(({ unique }) => unique);
  expect(listKeyFields()).toEqual(['type']);
  const setKey = (enable: OnOff, id = 3) =>
    inputKeyingSection.setting.set([read(id)], (cutout) => ({ ...cutout, enable }));
  expect(await setKey(OnOff.on)).toBe(true);
  expect(listKeyFields()).toContain('hueClip');
  await change(inputKeyingSection, 'hue.hueRamp', 10, 3);
  expect(held(3)?.cutout).toMatchObject({ enable: OnOff.on, hue: { hueRamp: 10, hueClip: 10 } });

  const record = read(3);
  if (!isKeyable(record)) return expect.unreachable();
  expect(await pickInputColour(record, { x: 5, y: 5 })).toBe(true);
  expect(held(3)?.cutout?.hue.pos).toEqual({ x: 5, y: 5 });
  expect(await pickInputColour(record, { x: 9000, y: 5 })).toBe(false);
  // A take does not bring the cursor of an open pick on air: it waits like this for all that is under way. Its screen may
  // be on another device that shows the input by a link.
  const stop = vi.fn();
  beginInputPick(record, stop);
  await expect.poll(() => held(3)?.cutout?.cursor.enable).toBe(OnOff.on);
  expect(await layerEditsSettled([B])).toBe(true);
  expect([stop.mock.calls.length, held(3)?.cutout?.cursor.enable]).toEqual([1, OnOff.off]);
  await resetInputKeying(record);
  expect(held(3)?.cutout).toMatchObject({ hue: { pos: { x: 5, y: 5 }, hueRamp: 40, hueClip: 20 } });

  // A layer that has no key of its own shows that of its input, and one with cut and fill can show neither.
  const layer = shown('Keynote');
  const inputId = findLayerInput(layer)?.interfaceId ?? expect.unreachable();
  expect(await setKey(OnOff.on, inputId)).toBe(true);
  expect(getLayerCutout(shown('Keynote'))).toMatchObject({ enable: OnOff.on, type: CutoutType.color });
  expect(await setKey(OnOff.off, inputId)).toBe(true);
  expect(await cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }))).toBe(true);
  expect(await setKey(OnOff.on, inputId)).toBe(false);
  expect(page.toasts.at(-1)).toMatch(/Turn off Cut & Fill/);

  // A keyed backup could not take over there.
  const { input } = LayerSourceType;
  const backupId = 1;
  const sides = { primarySourceId: inputId, backupSourceId: backupId, usingSourceId: inputId } as const;
  const types = { primarySourceType: input, backupSourceType: input, usingSourceType: input } as const;
  const backup = [{ ...sides, ...types, id: 1, switchMode: 0, primaryFirst: 0 } as const];
  page.send(A, 'PUT system/ctrl/source-backup', { sourceBackup: { enable: OnOff.on, backup } });
  await expect.poll(() => getSourceBackup(A)?.backup).toHaveLength(1);
  expect(await setKey(OnOff.on, backupId)).toBe(false);
  expect(held(backupId)?.cutout?.enable).toBe(OnOff.off);
});
