import 'fake-indexeddb/auto';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { ConfigAddType, ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { getVideoStationFileList } from './logs';
import {
  createCustomKeyConfig,
  exportCustomKeyConfig,
  fetchCustomKeyConfigList,
  getVideoStationClientBinding,
  postVideoStationClientBinding,
  postVideoStationKeyCustomImportStream,
} from './stationRequests';
import {
  deleteMediaMediaDelete,
  deleteVideoStationSmartscreenStaticpicture,
  getMediaListThumb,
  getSystemFactoryResetStatus,
  getVideoStationSmartscreenStaticpicture,
  postVideoStationSmartscreenStaticpicture,
} from './videoStation';

const MINI = 'SIM29711A';

test('files and ids are wrapped as the service takes them', async () => {
  const { service } = await connectPage();
  await deleteVideoStationSmartscreenStaticpicture({
    ids: service.state.picturePolling.pictureList.map(({ id }) => id),
  });
  await postVideoStationSmartscreenStaticpicture({
    file: [new File(['BMa'], 'a.bmp'), new File(['GIF89a'], 'b.gif')],
  });
  await deleteVideoStationSmartscreenStaticpicture({ ids: [1] });
  const { data } = await getVideoStationSmartscreenStaticpicture();
  expect(data).toEqual([{ id: 2, order: 1, path: expect.stringMatching(/\.gif$/) }]);

  await deleteMediaMediaDelete([1]);
  expect((await getMediaListThumb()).data).toMatchObject({ list: [{ serverId: 2 }] });
});

test('a configuration travels from the service over a file to a small console', async () => {
  const { target, service } = await connectPage();
  const path = mkdtempSync(join(tmpdir(), 'desk-'));
  onTestFinished(() => rmSync(path, { recursive: true }));
  const deviceModel = ConsoleDeviceModel.orlanmini;
  await createCustomKeyConfig({ addType: ConfigAddType.create, deviceModel, configName: 'Tour', areaList: [] });
  const configIDs = service.state.desk.configs.slice(-1).map(({ configID }) => configID);
  await exportCustomKeyConfig({ configIDs, path, deviceMode: deviceModel });

  const file = join(path, 'Tour.Orlan Mini Profile');
  const { data: entries } = await getVideoStationFileList({ dirPath: `${path}\\` });
  expect(entries).toMatchObject([{ filePath: file.replaceAll('/', '\\'), isDir: false }]);

  const { ip, port } = target(MINI);
  await postVideoStationKeyCustomImportStream({ configFile: new Blob([readFileSync(file)]) }, { ip, port });
  const { data } = await fetchCustomKeyConfigList({ deviceModel }, { ip, port });
  expect(data).toMatchObject([{ isDefault: true }, { configName: 'Tour' }]);
});

test('requests to a small console and about the reset do not go to the current device', async () => {
  const { target, service } = await connectPage();
  const answer = vi.spyOn(service, 'answer');
  const binding = { sn: MINI, uuid: 'pc-1' };
  await postVideoStationClientBinding(binding, { ...target(MINI), headers: { Proxy: 1 } });
  expect((await getVideoStationClientBinding(target(MINI))).data).toEqual(binding);
  await getSystemFactoryResetStatus();
  expect(answer.mock.calls.map(([{ headers }]) => [headers.ip, headers.proxy])).toEqual([
    [target(MINI).ip, '1'],
    [target(MINI).ip, undefined],
    ['127.0.0.1', undefined],
  ]);
});
