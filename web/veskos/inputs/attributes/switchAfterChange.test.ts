import { expect, test, vi } from 'vitest';
import { shown } from '../../../../tests/support/liveLayers';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { PREPARED } from '../../../../tests/support/looks';
import { A } from '../../../../tests/support/showBench';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { cutScreens } from '../../scenes/switching/switchScreens';
import { inputKeyingSection } from './inputKeying';

vi.mock('../../foundation/logging/logger');

test('CUT waits until the device has the new key of an input that the preview shows, and for no other input', async () => {
  const { service, readOnAir } = await startLiveSwitching();
  await expect.poll(() => readDeviceInterfaceList(A).length).toBeGreaterThan(0);
  const { sourceId } = shown('Presenter').source.general;
  const usedIds = (service.state.devices[A]?.layerList ?? []).map(({ source }) => source.general.sourceId);
  const readKey = (id: number) =>
    service.state.devices[A]?.interfaceList.find(({ interfaceId }) => interfaceId === id)?.cutout?.enable;
  const unused = readDeviceInterfaceList(A).find(
    ({ interfaceId, cutout }) => cutout?.enable === OnOff.off && !usedIds.includes(interfaceId),
  );
  const cutAfterKeying = async (id = unused?.interfaceId ?? expect.unreachable()) => {
    const input = readDeviceInterfaceList(A).find(({ interfaceId }) => interfaceId === id) ?? expect.unreachable();
    service.faults.add({ kind: 'delay', endpoint: 'PUT interface/cutout', delayMs: 1000, times: 1 });
    const change = inputKeyingSection.setting.set([{ ...input, sn: A }], (old) => ({ ...old, enable: OnOff.on }));
    await expect
      .poll(() => readDeviceInterfaceList(A).find(({ interfaceId }) => interfaceId === id)?.cutout?.enable)
      .toBe(OnOff.on);
    const answer = [await cutScreens(), readKey(id)];
    await change;
    return answer;
  };
  expect(await cutAfterKeying(sourceId)).toEqual([true, OnOff.on]);
  expect(readOnAir()).toEqual(PREPARED);
  expect(await cutAfterKeying()).toEqual([true, OnOff.off]);
});
