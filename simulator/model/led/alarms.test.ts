/*
 * Drives a fresh model per test through simulated causes and page requests, and checks the alarms
 * and cabinet versions that come of it. Work on cabinets takes simulated time, so a result that
 * depends on it is read after the clock has been advanced.
 */
import { expect, test } from 'vitest';
import { startModel, upload } from '../../../tests/support/modelBench';
import { SignalState } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { CABINET_WORK_MS } from './workOnCabinets';

const sn = 'SIM25116A';

test('a hot cabinet raises alarms until it has cooled, and its report tells the new ones only', () => {
  const { send, cause } = startModel();
  // 65 is above the warning limit of 60 but not above the fault limit of 75, so this first reading
  // counts as a warning.
  cause(sn, 'cabinet', { cabinetID: 1004, temperature: 65 });
  const reports = cause(sn, 'cabinet', { cabinetID: 1004, temperature: 80 });
  expect(reports).toMatchObject([
    {
      tag: DeviceReportTag.cabinetAlarmTag,
      body: [{ sn, monitorAlarmInfo: { records: [{ kind: 'temperature', level: 'error', value: 80 }] } }],
    },
  ]);
  // Reads the counts through the endpoint that the page uses, while the reports above carry just
  // the newest record.
  const readState = () => {
    const entry = send('GET vexhub/monitor/alarm').data.find((one) => one.sn === sn);
    return entry?.monitorAlarmInfo.cabinetStates[0]?.abnormalStatus.temperature;
  };
  // The fault at 80 does not replace the warning at 65: each reading adds to the count of its own
  // level.
  expect(readState()).toEqual({ error: 1, warning: 1 });
  cause(sn, 'cabinet', { cabinetID: 1004, temperature: 40 });
  expect(readState()).toEqual({ error: 0, warning: 0 });
});

test('a lost source and a port that its standby replaces are logged, and so is their return', () => {
  const { send, cause, device } = startModel();
  const [input] = device(sn).interfaceList.filter(({ state }) => state === SignalState.haveSignal);
  const [masterNetportId = 0, backupNetportId = 0] = device(sn).netPortList.map(({ netportID }) => netportID);
  send('PUT vexhub/screen/netport-backup', { body: { sn, list: [{ masterNetportId, backupNetportId }] } });
  // The first round takes signal and cable away, the second brings both back, which gives the two
  // halves of the expected log.
  for (const isBack of [false, true]) {
    cause(sn, 'signal', { interfaceId: input?.interfaceId ?? 0, signal: isBack ? 'good' : 'none' });
    cause(sn, 'cable', { netportID: masterNetportId, isLinked: isBack });
  }
  expect(device(sn).monitorAlarmInfo.records.map(({ kind, level }) => `${kind} ${level}`)).toEqual([
    ...['source error', 'link error', 'backup warning'],
    ...['source normal', 'link normal', 'backup normal'],
  ]);
});

test('an update names the cabinets that have not taken it, and leaves them as they were', () => {
  const { send, cause, advance, device } = startModel();
  cause(sn, 'failingUpdates', { cabinetIDs: [1002] });
  const flash = () =>
    send('POST vexhub/cabinet/upgrade', {
      query: { sn, cabinetIDs: [1001, 1002] },
      form: upload('Receiver V2.1.zip'),
    });
  // The request itself succeeds in part: it names 1002 and still updates 1001.
  expect(flash().data).toEqual({ failedCabinetIDs: [1002] });
  advance(CABINET_WORK_MS);
  expect(device(sn).cabinetList.slice(0, 2)).toMatchObject([{ version: 'V2.1' }, { version: 'V1.2.0' }]);
});

test('a library file can be exported', () => {
  const { send } = startModel();
  expect(send('GET cabinet/bcp/export', { sn, query: { id: 1001 } }).data.bytes).toHaveLength(2_400_000);
});
