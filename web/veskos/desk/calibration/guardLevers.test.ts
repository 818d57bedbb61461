/*
 * Starts a console whose page storage still names a small console's levers as held, as a window
 * that died during a check would leave it. Before the start, another console puts both desks into
 * the held state, and the small console's first request is set to be refused. The polls then wait
 * until both desks send again and neither is remembered as held.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startLiveDesk } from '../../../../tests/support/liveDesk';
import { createOtherConsole } from '../../../../tests/support/otherConsole';
import { areLeversHeld, forgetHeldLevers, rememberHeldLevers } from '../../device/levers/heldLevers';
import { BarSendState } from '../../foundation/enums/deskConfig';

const MINI = 'SIM29711A';

test('a console that starts gives back the levers that a dead window has held, also those of a small console', async () => {
  rememberHeldLevers(MINI);
  onTestFinished(() => forgetHeldLevers(MINI));
  const { service } = await startLiveDesk({
    prepare(simulator) {
      // The first requests are refused, so more have to follow.
      simulator.service.faults.add({
        kind: 'refusal',
        code: 1,
        endpoint: 'PUT vexhub/video-station/midi/bar-state',
        times: 1,
        sn: MINI,
      });
      const { other } = createOtherConsole(simulator.service);
      for (const sn of [undefined, MINI]) {
        other('PUT vexhub/video-station/midi/bar-state', { sn, body: { isNotSend: BarSendState.not } });
      }
      // Shows that the other console's request got through, so the single refusal is still there
      // for the console under test.
      expect(simulator.service.state.devices[MINI]?.desk?.barSendState).toBe(BarSendState.not);
    },
  });
  const readStates = () => {
    const { desk, devices } = service.state;
    return [desk.barSendState, devices[MINI]?.desk?.barSendState];
  };
  await expect.poll(readStates).toEqual([BarSendState.need, BarSendState.need]);
  await expect.poll(() => areLeversHeld() || areLeversHeld(MINI)).toBe(false);
});
