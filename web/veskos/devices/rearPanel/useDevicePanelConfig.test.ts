import { expect, onTestFinished, test } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { deviceManager } from '../../device/core/DeviceManager';
import { enterDevice, leaveDevice } from '../../device/project/deviceActions';
import { ModelId } from '../../foundation/enums/device';
import { DBManager } from '../../foundation/storage/dbManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { PanelLayout } from './layout/panelLayout';
import { getDeviceConfig, panelLayoutAtom } from './useDevicePanelConfig';

const [FRAME, BOX] = ['SIM30006A', 'SIM25116A'];

test('a panel that was drawn before its description had arrived is not kept', async () => {
  await startLivePage();
  onTestFinished(() => {
    leaveDevice();
    panelLayoutAtom.set(undefined);
  });
  await enterDevice(BOX);
  const description = readDeviceXml(BOX);
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.xml, undefined);
  await getDeviceConfig(ModelId.Yorv2);
  const early = panelLayoutAtom.get();
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.xml, description);
  await getDeviceConfig(ModelId.Yorv2);
  const names = (layout: PanelLayout | undefined) => layout?.elements.map(({ label }) => label);
  expect(names(early)).not.toEqual(names(panelLayoutAtom.get()));
});

test('a panel belongs to the device that is entered, and only panels without cards of their own are kept', async () => {
  await startLivePage();
  onTestFinished(() => {
    leaveDevice();
    panelLayoutAtom.set(undefined);
  });
  const shown = () => panelLayoutAtom.get()?.subType;
  const readKept = () => DBManager.getInstance().getItem<Record<string, PanelLayout>>('devicePanelConfig');

  await enterDevice(FRAME);
  const late = getDeviceConfig(ModelId.Fyrn3);
  await enterDevice(BOX);
  await late;
  expect(shown()).toBeUndefined();
  await getDeviceConfig(ModelId.Yorv2);
  expect(shown()).toBe(ModelId.Yorv2);
  const kept = await readKept();
  expect(Object.keys(kept ?? {})).toEqual([String(ModelId.Yorv2)]);

  // Marks the stored panel of the model. The next device gets the same panel, unless it looks different.
  const mark = async (changes: Partial<PanelLayout>) => {
    const layout = { ...kept?.[ModelId.Yorv2], ...changes };
    await DBManager.getInstance().setItem('devicePanelConfig', { [ModelId.Yorv2]: layout });
    await getDeviceConfig(ModelId.Yorv2);
    return panelLayoutAtom.get()?.description;
  };
  expect(await mark({ description: 'kept' })).toBe('kept');
  expect(await mark({ description: 'of another shape', id: 'other' })).toBe('');

  await enterDevice(FRAME);
  await getDeviceConfig(ModelId.Fyrn3);
  expect([shown(), Object.keys((await readKept()) ?? {})]).toEqual([ModelId.Fyrn3, [String(ModelId.Yorv2)]]);

  useDeviceDataStore.setState({ selectDeviceKey: 'another' });
  panelLayoutAtom.set(undefined);
  await getDeviceConfig(ModelId.Fyrn3);
  expect(shown()).toBeUndefined();
});
