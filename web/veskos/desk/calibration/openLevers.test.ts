import { expect, test } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { createOtherConsole } from '../../../../tests/support/otherConsole';
import { OWN_LEVERS, readHeldLevers } from '../../device/levers/heldLevers';
import { buildSliderCheckList } from '../../device/levers/sliders';
import { BarSendState, ConsoleType } from '../../foundation/enums/deskConfig';
import { openLevers } from './openLevers';

test('levers stay held for as long as a check wants it, also when another console frees them meanwhile', async () => {
  const { service } = await connectPage();
  const readState = () => service.state.desk.barSendState;
  const { holdLevers } = openLevers(buildSliderCheckList(true), ConsoleType.orlan, undefined);
  expect(await holdLevers(true)).toBe('good');
  expect([readState(), readHeldLevers()]).toEqual([BarSendState.not, [OWN_LEVERS]]);

  createOtherConsole(service).other('PUT vexhub/video-station/midi/bar-state', {
    body: { isNotSend: BarSendState.need },
  });
  await expect.poll(readState).toBe(BarSendState.not);

  // The first request may arrive last, and must not count then.
  await Promise.all([holdLevers(true), holdLevers(false)]);
  await expect.poll(() => [readState(), readHeldLevers()]).toEqual([BarSendState.need, []]);
});
