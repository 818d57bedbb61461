import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { DBManager } from '../../foundation/storage/dbManager';
import { changeVirtualDevices, createVirtualDevice } from './virtualDeviceList';

test('virtual devices that could not be read at the start stay stored when another one is made', async () => {
  const database = DBManager.getInstance();
  await database.setItem('virtualDevice', [{ sn: 'VD1' }]);
  vi.spyOn(database, 'getItem').mockResolvedValueOnce(undefined);
  const made = createVirtualDevice(ModelId.Fyrn3, 'Rehearsal', '');
  const listStored = async () => (await database.getItem<{ sn: string }[]>('virtualDevice'))?.map(({ sn }) => sn);

  await changeVirtualDevices((list) => [...list, made]);
  expect(await listStored()).toEqual(['VD1', made.sn]);
  await changeVirtualDevices((list) => list.filter(({ sn }) => sn !== made.sn));
  expect(await listStored()).toEqual(['VD1']);
});
