/*
 * Checks the cabinet endpoints from the outside: a request is sent to a fresh model, then its
 * reports, its answer or the state it leaves are compared. Much of it is about limits, namely that
 * what is not named stays untouched and that a refused request changes nothing. Requests that
 * start work on cabinets are followed by advancing the clock, as the device takes no further work
 * until then.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { storyOf } from '../../../tests/support/showBench';
import type { EndpointName } from '../../../web/veskos/api/contract/index';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { CABINET_WORK_MS } from './workOnCabinets';

const sn = 'SIM25116A';
const other = 'SIM25116B';
const screenId = `${sn}-1`;
/**
 * One entry of a selection, picked by cabinet ids alone. Without ids it names a device but none of
 * its cabinets.
 */
const entry = (sn: string, ...cabinetIDs: number[]) => ({ sn, cabinetIDs, netportIDs: [], canvasIDs: [] });
const gamma = { gammaValue: 220, gammaValueScale: 100 };

// Each row gives the path, the field as sent, the parameter as stored and the tag of the report.
// The sent and stored names differ in most rows, and the last row expects no report.
test.for([
  ['display-mode', { mode: 2 }, { displayMode: 2 }, DeviceReportTag.cabinetDisplayModeTag],
  ['indicator-light-state', { enable: 0 }, { indicatorLightState: 0 }, DeviceReportTag.cabinetIndicatorLightTag],
  ['bright-decay-enable', { enable: 1 }, { brightDecayEnable: 1 }, DeviceReportTag.cabinetSlowStartTag],
  ['prestoreimage', { prestoreImageType: 1 }, { cableDisconnected: 1 }, DeviceReportTag.cabinetPrestoreImageTag],
  ['gamma', { gamma }, { gamma }, DeviceReportTag.cabinetGammaTag],
  ['test-pattern', { mode: 3 }, { testPattern: 3 }, undefined],
] as const)('%s changes and reports the chosen cabinets only', ([path, sent, stored, tag]) => {
  const { send } = startModel();
  // The second device is listed without cabinets, so the single expected report also shows that an
  // empty choice is not reported.
  const body = { ...sent, abnormalMode: 1 as const, guidList: [], list: [entry(sn, 1002), entry(other)] };
  const { reports } = send(`POST vexhub/cabinet/${path}`, { body, seq: 4 });
  expect(reports).toEqual(
    tag ? [{ tag, header: { sn, seq: 4, source: 'page' }, body: { cabinetIDs: [1002], ...sent } }] : [],
  );
  const [first, second] = send('GET cabinet/info-v2', { sn }).data;
  expect(second?.cabinetDisplayParam).toMatchObject(stored);
  // The neighbour must differ from the stored value, so a row works just with a value that the
  // seeded cabinets do not already have.
  expect(first?.cabinetDisplayParam).not.toMatchObject(stored);
});

test('a change over two devices is made on both or on none', () => {
  const { send, cause, service } = startModel();
  const black = (...list: ReturnType<typeof entry>[]) =>
    send('POST vexhub/cabinet/display-mode', { body: { mode: 1, list } });
  // Keeps the second device busy, so the request fails there although the first device could take
  // it.
  cause(other, 'condition', { status: DeviceBusinessState.underUpgrade });
  const before = service.state;
  expect(black(entry(sn, 1001), entry(other, 2001)).code).toBe(8257);
  // Cabinet 2001 is on the other device, and ids are looked up only on the device of their own
  // entry.
  expect(black(entry(sn, 1001, 2001)).message).toBe('no cabinet 2001');
  // Compares identity, not content: after a refusal the state is still the very same object.
  expect(service.state).toBe(before);
});

test('a size reaches the topology, and a configuration is carried to another cabinet', () => {
  const { send, advance } = startModel();
  send('POST vexhub/cabinet/size', { body: { width: 96, height: 90, list: [entry(sn, 1001)] } });
  // The device is held until the work is over, and the configuration sent next would be refused
  // before that.
  advance(CABINET_WORK_MS);
  const { config } = send('GET cabinet/config', { sn, query: { cabinetID: 1001 } }).data;
  send('PUT cabinet/config', { sn, body: { cabinetIDs: [1002], config } });
  advance(CABINET_WORK_MS);
  const cabinets = send('GET cabinet/info-v2', { sn }).data.slice(0, 3);
  // 1001 got 96 from the size request and 1002 from the carried configuration; the third cabinet
  // was never named and keeps 192.
  expect(cabinets.map(({ cabinetSize }) => cabinetSize?.width)).toEqual([96, 96, 192]);
});

test('error bits are cleared', () => {
  const { send } = startModel();
  const flawed = () => send('GET cabinet/info-v2', { sn }).data.filter(({ monitor }) => monitor.errorBits > 0);
  // The seeded device has exactly one cabinet with error bits, which makes the empty list below
  // meaningful.
  expect(flawed()).toMatchObject([{ cabinetID: 1018 }]);
  send('POST vexhub/monitor/cabinet/error-bit/delete', { body: { list: [{ sn, cabinetIDs: [1018] }] } });
  expect(flawed()).toEqual([]);
});

// The number in each row is the status that the device reports while it is held.
test.for([
  ['PUT cabinet/refresh', { body: { slotIds: [100] } }, 17],
  ['PUT cabinet/restart', { body: { cabinetIDs: [1001] } }, 32],
  ['PUT cabinet/solid', { body: { type: 1, screenIds: [1] } }, 22],
  ['PUT vexhub/cabinet/solid', { body: { type: 1, list: [{ sn, screenIds: [1] }] } }, 22],
  ['POST vexhub/cabinet/size', { body: { width: 96, height: 90, list: [entry(sn, 1001)] } }, 38],
  ['POST screen/topology/send', {}, 27],
  ['PUT vexhub/correction/screen', { query: { screenId } }, 26],
  ['POST vexhub/correction/cabinet/coefficient', { body: { screenId, cabinetIds: [1001], coefficientType: 0 } }, 26],
  ['PUT vexhub/correction/solidify', { body: { screenId, cabinetIds: [1001], coefficientTypes: [0] } }, 22],
] satisfies [EndpointName, object, number][])('%s holds the device for a while', ([name, request, status]) => {
  const { send, advance } = startModel();
  const start = () => send(name, { sn, ...(request as object) });
  expect(storyOf(start().reports, sn)).toEqual([`BLOCK_STATUS_TAG ${status}`]);
  // The same request sent again meets the device still held by the first one and is refused.
  expect(start().code).toBe(8257);
  // Other reports may come before the release, so just the last one is compared.
  expect(storyOf(advance(CABINET_WORK_MS), sn).at(-1)).toBe('BLOCK_STATUS_TAG 1');
});

test('mapping, locating and monitoring are switched for what is named only', () => {
  const { send, device } = startModel();
  send('PUT cabinet/netport-mapping', { sn, body: { enable: 1, netportIDs: [1, 2] } });
  send('PUT cabinet/netport-mapping', { sn, body: { enable: 0, netportIDs: [1] } });
  send('POST cabinet/locate', { sn, body: [{ netPortID: 3, enable: true }] });
  // Canvas 1 exists, yet it is not mapped either, as the empty canvasIDs below show: the unknown 9
  // stops the request before the switch.
  expect(send('PUT cabinet/device-mapping', { sn, body: { enable: 1, canvasIDs: [1, 9] } }).message).toBe(
    'no canvas 9',
  );
  expect(device(sn).deviceMapping).toEqual({ canvasIDs: [], netportIDs: [2], locatedPortIDs: [3] });

  send('POST vexhub/monitor/fan-enable', { body: { enable: false, snList: [sn] } });
  send('POST vexhub/monitor/error-bit-enable', { body: { enable: 0, snList: [other] } });
  // Each device had one setting switched off, so the pairs show that neither the other setting nor
  // the other device was touched.
  expect([sn, other].map((box) => device(box).deviceMonitorConfig)).toEqual([
    { isErrorBitOn: true, isFanOn: false },
    { isErrorBitOn: false, isFanOn: true },
  ]);
});
