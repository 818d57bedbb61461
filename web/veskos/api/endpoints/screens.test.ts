import { expect, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { formatMessage } from '../../foundation/messages/lookup';
import { openReply } from '../changes/openReply';
import { getScreenTbar, putScreenSelect } from './screenCommands';
import { putScreenColorDepth } from './screenOutput';
import { getScreenNormalScreen, putScreenCreate } from './screens';

test('only empty screen names are filled in, at both levels, and a failure passes as it is', async () => {
  const { service } = await connectPage();
  const screen = (name: string, onDevice: string) => ({
    guid: 'S',
    name,
    deviceList: [{ sn: 'SIM30006A', screenInfo: { guid: 'S', screenId: 1, general: { name: onDevice } } }],
  });
  const answer = vi.spyOn(service, 'carryOut');
  answer.mockReturnValueOnce({ code: 0, message: '', data: { list: [screen('', 'Main'), screen('Wing', '')] } });
  expect((await getScreenNormalScreen({}, formatMessage)).data).toMatchObject({
    list: [screen('Screen1', 'Main'), screen('Wing', 'Screen1')],
  });

  const busy = { code: 8257, message: 'busy', data: {} };
  answer.mockReturnValueOnce(busy).mockReturnValueOnce({ code: 0, message: '', data: null });
  expect(await getScreenNormalScreen({}, formatMessage)).toEqual(busy);
  expect((await getScreenNormalScreen({}, formatMessage)).data).toEqual({ list: [] });
});

test('the T-bar query names every screen of its text', async () => {
  const { target } = await connectPage();
  const { data } = await getScreenTbar(target('SIM30006A'), 'screenGuids=SIM30006A-2&screenGuids=SIM30006B-2');
  expect(data).toMatchObject({
    list: ['SIM30006A-2', 'SIM30006B-2'].map((screenGuid) => ({ tBarInfos: [{ screenGuid }] })),
  });
});

test('each order of arguments reaches the right device with the right headers', async () => {
  const { service, target } = await connectPage();
  const carriedOut = vi.spyOn(service, 'carryOut');
  const { ip, port, token } = target('SIM30006B');
  const replies = [
    await putScreenSelect([{ screenId: 2, select: 1 }], 17, target('SIM30006B')),
    await putScreenCreate({ name: 'Floor' }, { ip, port, Authorization: token, seq: 3 }, 18),
    await putScreenColorDepth([{ screenId: 2, colorDepth: { preset: 10 } }], 'SIM30006B-2'),
  ];
  expect(replies.map((reply) => openReply(reply).code)).toEqual([0, 0, 0]);
  const headers = carriedOut.mock.calls.map(([command]) => command.headers);
  expect(headers).toMatchObject([
    { ip, seq: '17' },
    { ip, seq: '18' },
    { ip, guid: 'SIM30006B-2' },
  ]);
  expect(headers[2]).not.toHaveProperty('isloading');
});
