import { expect, onTestFinished, test } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { listenToReports, listenToServiceReports, type SignedReport } from './reportBus';

test('reports arrive in order, only from the open project, and past handlers that fail', async () => {
  const { simulator } = await startLivePage();
  const tag = DeviceReportTag.powerSupplyTag;
  const heard: number[] = [];
  onTestFinished(listenToServiceReports({ [tag]: () => expect.unreachable() }));
  onTestFinished(listenToServiceReports({ [tag]: () => Promise.reject(new Error('failed later')) }));
  onTestFinished(
    listenToReports({ [tag]: ({ protocolData }: SignedReport<{ at: number }>) => heard.push(protocolData.at) }),
  );

  const senders = ['SIM30006A', 'SIM25116B', 'SIM30006B', 'UNKNOWN', ''];
  for (let at = 0; at < 20; at++) {
    // A large frame must not be overtaken by the small ones behind it.
    const body = { at, filling: at === 0 ? 'x'.repeat(300_000) : '' };
    simulator.sockets.broadcast({ tag, header: { sn: senders[at % 5] ?? '', seq: 0, source: '' }, body });
  }
  await expect.poll(() => heard).toEqual([0, 2, 5, 7, 10, 12, 15, 17]);
});
