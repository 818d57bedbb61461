/*
 * Checks when a reset counts as done and when its outcome stays in doubt, in virtual time so that
 * the long wait costs none.
 */
import { expect, test, vi } from 'vitest';
import { startVirtualPage } from '../../../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../../../tests/support/virtual/virtualTime';
import { RestoreRetainMode } from '../../../foundation/enums/tasks';
import { resetConsole } from './resetConsole';

vi.mock('../../../foundation/logging/logger');

test('a console that resets itself without an answer is waited for, and one that does not is in doubt', async () => {
  const { service } = await startVirtualPage();
  const reset = (kind: 'cutOff' | 'disconnect') => {
    service.faults.add({ kind, endpoint: 'POST vexhub/system/factory-reset', times: 1 });
    return runOut(resetConsole(RestoreRetainMode.SAVE_IP, () => undefined));
  };
  expect(await reset('cutOff')).toBeUndefined();
  expect(await reset('disconnect')).toMatchObject({ isInDoubt: true });
  // The reset is accepted this time, but its status can't be read. Silence is no answer, so
  // resetConsole goes on asking until its time is up and then reports doubt instead of failure.
  service.faults.add({ kind: 'disconnect', endpoint: 'GET vexhub/system/factory-reset/status' });
  const unknown = resetConsole(RestoreRetainMode.SAVE_IP, () => undefined);
  await pass(200_000);
  expect(await runOut(unknown)).toMatchObject({ isInDoubt: true });
});
