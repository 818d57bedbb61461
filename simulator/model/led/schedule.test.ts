/*
 * Sends plan, relay and light sensor requests to a model started anew in each test, and reads the
 * lists back to see what was kept. The expected values rest on the seeded box, which has one plan,
 * one relay card and one light sensor, all with the id 1001.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { PlanOperation, RelayChannelAction } from '../../../web/veskos/foundation/enums/schedule';

const sn = 'SIM25116A';

test('plans are added, changed and deleted, and the history tells so', () => {
  const { send } = startModel();
  const plans = () => send('GET vexhub/plan', { query: { sn } }).data.list;
  const plan = { sn, screenId: 1, type: 0, startDate: '2030-01-02' };
  send('POST vexhub/plan', { body: [plan] });
  // The new plan stands behind the seeded one, so it is at place 1. The model hands out its id,
  // which therefore has to be read back before the plan can be changed.
  const changed = { ...plan, id: plans()[1]?.id ?? 0, startDate: '2030-01-03' };
  send('PUT vexhub/plan', { body: [changed] });
  // This is the seeded plan, so the changed one is all that remains.
  send('DELETE vexhub/plan', { body: [{ sn, id: 1001 }] });
  expect(plans()).toEqual([changed]);
  const history = send('GET vexhub/plan/history', { sn }).data.list;
  expect(history.map(({ operation }) => operation)).toEqual([
    PlanOperation.add,
    PlanOperation.edit,
    PlanOperation.delete,
  ]);
});

test('a change that splits a plan is one request, and none of it is kept when a part is refused', () => {
  const { send } = startModel();
  const [plan] = send('GET vexhub/plan', { query: { sn } }).data.list;
  if (!plan) throw new Error('The wall has no plan.');
  // Without an id, the second half of the split counts as a new plan, even inside a PUT.
  const { id: _, ...copy } = { ...plan, startDate: '2030-01-05' };
  const ended = { ...plan, repeat: { ...plan.repeat, endDate: '2030-01-04' } };
  // The shortened plan comes first and is accepted. The refusal of screen 99 must undo that part
  // too.
  expect(send('PUT vexhub/plan', { body: [ended, { ...copy, screenId: 99 }] }).code).not.toBe(0);
  expect(send('GET vexhub/plan', { query: { sn } }).data.list).toEqual([plan]);
  send('PUT vexhub/plan', { body: [ended, copy] });
  expect(send('GET vexhub/plan', { query: { sn } }).data.list).toMatchObject([ended, { startDate: '2030-01-05' }]);
});

test('a relay setting reports only what was sent', () => {
  const { send } = startModel();
  const channels = [RelayChannelAction.off, RelayChannelAction.keep].map((action, index) => ({
    multiCardId: 1001,
    index,
    action,
  }));
  // No mode is sent, so a report of the relay mode would make the list too long and fail the
  // match.
  const { reports } = send('PUT vexhub/relay', { sn, body: [{ screenId: 1, startDelayTime: 5, channels }] });
  expect(reports).toMatchObject([
    { tag: DeviceReportTag.screenStartDelayTag, body: [{ screenId: 1, startDelayTime: 5 }] },
    { tag: DeviceReportTag.multiCardTag, body: [{ multiCardId: 1001 }] },
  ]);
  expect(send('GET vexhub/relay', { sn }).data.list).toEqual([
    { screenId: 1, relay: { adjustMode: 0, startDelay: 5 } },
  ]);
  // Channel 0 was switched off. Channel 1 was told to keep its state, and is still on from the
  // seed.
  expect(send('GET vexhub/multi-card', { sn }).data.list[0]?.channels.slice(0, 2)).toMatchObject([
    { state: 0 },
    { state: 1 },
  ]);
});

test('a light sensor keeps its table', () => {
  const { send } = startModel();
  const sensors = () => send('GET vexhub/light-sensor', { query: { sn } }).data.list;
  const rows = [{ lux: 5, brightness: 1 }];
  const body = sensors().map(({ id, table }) => ({ sn, id, table: { ...table, rows } }));
  send('PUT vexhub/light-sensor', { body });
  expect(sensors()).toMatchObject([{ table: { rows } }]);
});
