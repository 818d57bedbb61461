import { expect, test } from 'vitest';
import { startLiveDesk } from '../../../../tests/support/liveDesk';
import { createOtherConsole } from '../../../../tests/support/otherConsole';
import { BarSendState } from '../../foundation/enums/deskConfig';

test('a console that starts gives back the levers that a dead window has held', async () => {
  const { service } = await startLiveDesk({
    prepare: (simulator) =>
      createOtherConsole(simulator.service).other('PUT vexhub/video-station/midi/bar-state', {
        body: { isNotSend: BarSendState.not },
      }),
  });
  await expect.poll(() => service.state.desk.barSendState).toBe(BarSendState.need);
});
