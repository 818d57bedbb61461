import { expect, onTestFinished, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { sockets } from '../../../../tests/support/pageSockets';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { liveKeysStore, startLiveKeys } from './liveKeys';

vi.mock('../../device/protocol/WsWorker', () => import('../../../../tests/support/pageSockets'));

test('a layout of the keys that cannot be read is asked for again, and another model has its own', async () => {
  const { service } = await connectPage();
  const read = () => liveKeysStore.getState();
  service.faults.add({ kind: 'garbage', endpoint: 'GET vexhub/video-station/key/active-custom', times: 1 });
  const stop = startLiveKeys(ConsoleType.orlan);
  // Starting reads nothing by itself. The first read waits for this event.
  sockets.at(-1)?.emit('CONNECTION_CHANGE', true);
  await expect.poll(read).toMatchObject({ hasFailed: true });
  await expect.poll(read).toMatchObject({ hasFailed: false, config: { deviceModel: ConsoleDeviceModel.orlan } });

  stop();
  onTestFinished(startLiveKeys(ConsoleType.orlanpro));
  // No connection has been reported for the second model yet, so a layout here could only be left
  // over from the first.
  expect(read().config).toBeUndefined();
});
