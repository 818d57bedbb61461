// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import type { LightSensor } from '../../foundation/types/schedule';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { useWallSchedule } from './useWallSchedule';

vi.mock('../../foundation/logging/logger');

const wall = {
  guid: 'wall',
  name: 'Wall',
  sn: 'A',
  screenId: 1,
  snList: ['A'],
  deviceList: [
    { sn: 'A', screenInfo: { screenId: 1, adjustment: { brightness: { ratio: 1, ratioScale: 1, nit: 1 } } } },
  ],
} as unknown as ScreenRecord;

test.each([
  [[7], ['Channel 1'], '1'],
  [[7, 8], ['Channel 1 (Card 1)', 'Channel 1 (Card 2)'], '1 (Card 1)'],
])('the channels of the cards %o can be told apart', async (cardIds, labels, place) => {
  await setPageLanguage(LocaleId.enUS);
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  manager.registerDevice('A');
  const cards = cardIds.map((multiCardId) => ({ multiCardId, screenId: 1, channels: [{ index: 0, state: 1 }] }));
  manager.updateDeviceStoreByKey('A', DeviceStoreKey.multiCardList, cards);
  const sensor = { id: 1, multiCardId: 7, channel: 0 } as LightSensor;
  manager.updateDeviceStoreByKey('A', DeviceStoreKey.lightSensorList, [sensor]);
  const tasks = { plan: () => {}, edit: () => {}, now: new Date() };
  const { result } = renderHook(() => useWallSchedule(wall, tasks), { wrapper: PageLanguageProvider });
  expect(result.current.channels.map(({ label }) => label)).toEqual(labels);
  expect(result.current.sensors.map((one) => one.place)).toEqual([place]);
});
