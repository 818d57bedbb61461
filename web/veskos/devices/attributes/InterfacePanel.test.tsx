import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B } from '../../../../tests/support/showBench';
import { isLinked } from '../../device/connectors/inputGroups';
import { deviceManager } from '../../device/core/DeviceManager';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { InterfacePanel } from './InterfacePanel';

vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));
vi.mock('./ConnectorTabs', () => ({ ConnectorTabs: () => null }));
vi.mock('./AttributePanel', () => ({ AttributePanel: ({ note }: { note: ReactNode }) => note }));

afterEach(cleanup);

test('an input has the mark of the programme also while only another device shows it', async () => {
  const { send } = await startLiveConsole();
  send(A, 'PUT node/link/group', { linkId: 'stage', name: 'Stage', list: [{ sn: A }, { sn: B }] });
  send(B, 'PUT interface/link-share', [{ interfaceId: 6, sn: A }]);
  await expect.poll(() => readDeviceInterfaceList(A).some(isLinked)).toBe(true);
  const sourceId = readDeviceInterfaceList(A).find(isLinked)?.interfaceId ?? expect.unreachable();
  deviceManager.changeDeviceSection(B, DeviceStoreKey.layerList, () => []);

  const { container } = render(<InterfacePanel sn={B} interfaceId={6} />);
  const isMarked = () => container.querySelector('mark.programme') !== null;
  expect(isMarked()).toBe(false);
  deviceManager.changeDeviceSection(A, DeviceStoreKey.layerList, (layers) =>
    layers?.map((layer) => {
      if (layer.layerIdObj.sceneType !== RegionFlag.PGM) return layer;
      const general = { ...layer.source.general, sourceId, sourceType: LayerSourceType.input };
      return { ...layer, source: { ...layer.source, general } };
    }),
  );
  await expect.poll(isMarked).toBe(true);
});
