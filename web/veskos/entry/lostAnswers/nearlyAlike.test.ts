import { expect, test, vi } from 'vitest';
import { findConnector } from '../../../../tests/support/lostAnswers/deviceActs';
import { WALL_DEVICE } from '../../../../tests/support/lostAnswers/wallActs';
import { A } from '../../../../tests/support/showBench';
import { startVirtualPage } from '../../../../tests/support/virtual/virtualPage';
import { runOut } from '../../../../tests/support/virtual/virtualTime';
import type { EndpointName } from '../../api/contract/index';
import { PortRole } from '../../foundation/enums/ports';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import { saveMergedSource } from '../../inputs/mergedSources/mergedSourceController';
import { saveStreamSettings } from '../../inputs/streams/saveStreamSettings';
import { readEndpoint } from '../../inputs/streams/streamAddresses';
import { capturePicture } from '../../layers/gallery/capturePicture';

vi.mock('../../foundation/logging/logger');

const saveMerged = (name: string) => {
  const position = { x: 0, y: 0, width: 1920, height: 1080 };
  const sources = [1, 2].map((interfaceId, at) => ({ interfaceId, position: { ...position, x: at * 1920 } }));
  return saveMergedSource(A, { mosaicId: 3, name, sources });
};

function setStreamWidth() {
  const port = findConnector(WALL_DEVICE, 5);
  const { colorSpace = 0, colorDepth = 0 } = port.streamInfo ?? {};
  const settings = { endpoints: [readEndpoint(port, PortRole.main)], colorSpace, colorDepth };
  return saveStreamSettings(port, settings, { ...port.presetThumbTiming, width: 1280 });
}

const takeAgain = () => capturePicture({ sn: A, interfaceId: 1 }, readDevicePictureList(A)[0]?.general.name ?? '');

test('a lost change does not count as made because the device has nearly the same already', async () => {
  const { service } = await startVirtualPage([WALL_DEVICE]);
  expect(await runOut(saveMerged('Wide'))).toBeUndefined();
  const changes: [EndpointName, () => Promise<unknown>][] = [
    ['PUT interface/mosaic-source', () => saveMerged('Hall')],
    ['PUT interface/stream', setStreamWidth],
    ['POST picture/capture', takeAgain],
  ];
  for (const [endpoint, change] of changes) {
    service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
    expect([undefined, true], endpoint).not.toContain(await runOut(change()));
  }
});
