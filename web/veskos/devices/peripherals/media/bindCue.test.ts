import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { bindCue } from './bindCue';

test('a key keeps the programme that it has got last, though an earlier one has to be sent again', async () => {
  const { service, readSent } = await startLiveConsole();
  const endpoint = 'PUT vexhub/media/key-bind';
  const [{ serverId, programs } = expect.unreachable()] = service.state.mediaServers;
  service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
  const bindings = programs.slice(0, 2).map((programme) => bindCue(serverId, programme, 96));
  expect(await Promise.all(bindings)).toEqual([undefined, undefined]);
  expect(readSent(endpoint)).toHaveLength(3);
  expect(service.state.cueKeys).toMatchObject([{ key: 96, programId: programs[1]?.programId }]);
});
