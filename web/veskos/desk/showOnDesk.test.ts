import { setTimeout } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import type { Body, EndpointName } from '../api/contract/index';
import { ConsoleKeyCode } from '../foundation/enums/desk';
import type { DataChangePayload } from '../foundation/types/businessSnapshot';
import { DATA_CHANGE_INTERVAL_MS } from '../sync/sending/SnapshotSender';

const KEYNOTE = 98304;
const PRESENTER = 98305;

test('what another console does reaches the desk exactly once, though worker and page both hear of it', async () => {
  const { desk, service } = await startLiveDesk();
  const read = () => service.state.desk.businessSnapshot as DataChangePayload;
  /** Leaves the time in which a repeat would come. */
  const leaveTime = () => setTimeout(2 * DATA_CHANGE_INTERVAL_MS);

  function send<Name extends EndpointName>(sn: string, name: Name, body: Body<Name>): void {
    const { ip, port } = service.state.devices[sn]?.baseInfo ?? {};
    const headers = { ip, port: String(port), source: 'other' };
    expect(service.carryOut({ name, query: new URLSearchParams(), headers, body }), name).toMatchObject({ code: 0 });
  }
  const hasName = (records: { name: string }[], name: string) => records.some((record) => record.name === name);

  const steps: [act: () => void, isShown: (snapshot: DataChangePayload) => unknown][] = [
    [
      () => send(B, 'POST vexhub/screen/freeze', { screenGuidList: [MAIN], freeze: 1 }),
      ({ funcs }) => funcs.find(({ funcId }) => funcId === ConsoleKeyCode.frz)?.state,
    ],
    [
      () => send(A, 'POST vexhub/screen/normal-update-name', { guid: LEFT_WING, name: 'West' }),
      ({ screens }) => hasName(screens, 'West'),
    ],
    [() => service.cause(A, 'signal', { interfaceId: 1, signal: 'none' }), ({ inputs }) => inputs[0]?.signal === 0],
    [() => send(A, 'DELETE layers', [{ layerId: KEYNOTE }]), ({ layers }) => !hasName(layers, 'Keynote')],
    // Only the page hears of this report, and not the worker.
    [
      () => send(A, 'PUT layers/switch', [{ layerId: PRESENTER, enable: 0 }]),
      ({ layers }) => !hasName(layers, 'Presenter'),
    ],
  ];

  desk.connect();
  await expect.poll(() => read()?.layers.map(({ name }) => name)).toContain('Presenter');
  await leaveTime();
  for (const [at, [act, isShown]] of steps.entries()) {
    const before = desk.read().snapshotCount;
    expect(isShown(read()), `before step ${at}`).toBeFalsy();
    act();
    await expect.poll(() => isShown(read()), { message: `step ${at}` }).toBeTruthy();
    await leaveTime();
    expect(desk.read().snapshotCount - before, `snapshots of step ${at}`).toBe(1);
  }
});
