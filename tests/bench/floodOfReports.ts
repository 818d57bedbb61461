import { setTimeout as sleep } from 'node:timers/promises';
import { expect } from 'vitest';
import type { Report } from '../../simulator/model/command';
import type { Simulator } from '../../simulator/startSimulator';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { DeviceOperateResult } from '../../web/veskos/foundation/enums/tasks';
import { startModel } from '../support/modelBench';

export const REPORTS_PER_SECOND = 1000;

/** One second of a busy show, as the simulated devices report it. Every report changes something. */
export function recordOneSecond(extraDevices: number): Report[] {
  const { service, send, cause, device } = startModel({ extraDevices });
  const crowd = Object.keys(service.state.devices).filter((sn) => sn.includes('X'));
  const reports: Report[] = [];
  for (let count = 0; reports.length < REPORTS_PER_SECOND; count++) {
    const sn = crowd[count % crowd.length] ?? '';
    const { layerList, interfaceList } = device(sn);
    if (count % 101 === 0) {
      reports.push(...cause(sn, 'signal', { interfaceId: interfaceList[0]?.interfaceId ?? 0, signal: 'none' }));
    } else if (count % 11 === 0) {
      reports.push(...send('PUT node/general', { sn, body: { general: { name: `Wall ${count}` } } }).reports);
    } else if (count % 9 === 0) {
      const list = [{ result: DeviceOperateResult.UPGRADING, rate: count % 100 }];
      reports.push(...cause(sn, 'report', { tag: DeviceReportTag.upgradeProgressTag, body: { list } }));
    } else {
      const { layerId, window } = layerList[0] ?? expect.unreachable();
      reports.push(...send('PUT layers/window', { sn, body: [{ layerId, window: { ...window, x: count } }] }).reports);
    }
  }
  return reports.slice(0, REPORTS_PER_SECOND);
}

/** Sends the reports again and again, and gives how many of each tag were sent. */
export async function flood({ sockets }: Simulator, reports: Report[], seconds: number) {
  const sent: Record<number, number> = {};
  const start = performance.now();
  for (let count = 0; count < seconds * REPORTS_PER_SECOND; count++) {
    const waitMs = start + (count * 1000) / REPORTS_PER_SECOND - performance.now();
    if (waitMs > 0) await sleep(waitMs);
    const report = reports[count % reports.length] ?? expect.unreachable();
    sockets.broadcast(report);
    sent[report.tag] = (sent[report.tag] ?? 0) + 1;
  }
  return sent;
}
