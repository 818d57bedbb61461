import { expect, test, vi } from 'vitest';
import { findConnector } from '../../../../tests/support/lostAnswers/deviceActs';
import { WALL_DEVICE } from '../../../../tests/support/lostAnswers/wallActs';
import { A, B } from '../../../../tests/support/showBench';
import { startVirtualPage } from '../../../../tests/support/virtual/virtualPage';
import { passUntil, runOut } from '../../../../tests/support/virtual/virtualTime';
import type { EndpointName } from '../../api/contract/index';
import { isLinked } from '../../device/connectors/inputGroups';
import { PortRole } from '../../foundation/enums/ports';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceInterfaceList, readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import { saveMergedSource } from '../../inputs/mergedSources/mergedSourceController';
import { createCropSource } from '../../inputs/sources/cropSources';
import type { LibrarySource } from '../../inputs/sources/librarySource';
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

const HALF = { xRatio: 0, yRatio: 0, widthRatio: 5000, heightRatio: 5000 };
const cropInput = (sourceId: number) =>
  createCropSource({ sn: A, sourceId, sourceType: LayerSourceType.input } as LibrarySource, 'Corner', HALF);

test('a lost change does not count as made because the device has nearly the same already', async () => {
  const { service, other } = await startVirtualPage([WALL_DEVICE]);
  other('PUT node/link/group', { sn: A, body: { linkId: 'stage', name: 'Stage', list: [{ sn: A }, { sn: B }] } });
  other('PUT interface/link-share', { sn: B, body: [{ interfaceId: 6, sn: A }] });
  await passUntil('the input is shared', () => readDeviceInterfaceList(A).some(isLinked));
  const shared = readDeviceInterfaceList(A).find(isLinked)?.interfaceId ?? 0;
  expect(await runOut(cropInput(shared))).toBeUndefined();
  expect(await runOut(saveMerged('Wide'))).toBeUndefined();
  const changes: [EndpointName, () => Promise<unknown>][] = [
    ['PUT interface/mosaic-source', () => saveMerged('Hall')],
    ['PUT interface/stream', setStreamWidth],
    ['POST picture/capture', takeAgain],
    ['POST interface/crop-source', () => cropInput(2)],
  ];
  for (const [endpoint, change] of changes) {
    service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
    expect([undefined, true], endpoint).not.toContain(await runOut(change()));
  }
});
