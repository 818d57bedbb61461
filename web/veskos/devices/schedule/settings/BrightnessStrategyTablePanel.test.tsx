import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { deviceManager } from '../../../device/core/DeviceManager';
import { PlanChartStyle } from '../../../foundation/enums/schedule';
import { LocaleId } from '../../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { orderRows } from '../brightnessRows';
import type { WallSchedule } from '../useWallSchedule';
import { BrightnessStrategyTablePanel, BrightnessTableSettings } from './BrightnessStrategyTablePanel';

const BOX = 'SIM25116A';

afterEach(cleanup);

const listFields = () => [...document.querySelectorAll<HTMLInputElement>('table input')];

function Table() {
  const [rows, setRows] = useState([
    { lux: 20, brightness: 10 },
    { lux: 500, brightness: 60 },
  ]);
  return (
    <BrightnessStrategyTablePanel
      adjustMode={PlanChartStyle.line}
      dataSource={rows}
      failedBrightnessInfo={{ enable: 0, brightness: 50 }}
      calibrationBrightnessValue={0}
      onAdjustmentMethodChange={() => {}}
      onDataChange={async (change) => void setRows((now) => orderRows(change(now)))}
      onFailedBrightnessChange={() => {}}
    />
  );
}

test('both values of a row can be typed one after the other', async () => {
  await setPageLanguage(LocaleId.enUS);
  render(<Table />, { wrapper: PageLanguageProvider });
  const [lux, brightness] = listFields();
  if (!lux || !brightness) expect.unreachable();
  act(() => lux.focus());
  fireEvent.change(lux, { target: { value: '30' } });
  act(() => brightness.focus());
  expect(document.activeElement).toBe(brightness);
  fireEvent.change(brightness, { target: { value: '15' } });
  act(() => brightness.blur());
  expect(listFields().map(({ value }) => value)).toEqual(['30', '15.0', '500', '60.0']);
});

test.each([
  ['comes after the rows with less light', '15000', ['500', '60.0', '15000', '10.0']],
  ['takes the place of another row with the same light', '500', ['500', '10.0']],
])('a row whose light is changed %s', async (_, lux, expected) => {
  await setPageLanguage(LocaleId.enUS);
  render(<Table />, { wrapper: PageLanguageProvider });
  typeInto(0, lux)();
  expect(listFields().map(({ value }) => value)).toEqual(expected);
});

test('light that no sensor can tell is marked and not taken, in place of another one that nobody has typed', async () => {
  await setPageLanguage(LocaleId.enUS);
  render(<Table />, { wrapper: PageLanguageProvider });
  typeInto(0, '70000')();
  expect([listFields()[0]?.value, page.getByRole('alert').textContent]).toEqual([
    '70000',
    expect.stringContaining('65534'),
  ]);
  typeInto(0, '400')();
  expect([listFields()[0]?.value, page.queryByRole('alert')]).toEqual(['400', null]);
});

test('light that was refused goes with its row, and does not pass to the next one', async () => {
  await setPageLanguage(LocaleId.enUS);
  render(<Table />, { wrapper: PageLanguageProvider });
  typeInto(0, '70000')();
  fireEvent.click(page.getAllByRole('button', { name: 'Delete' })[0] ?? expect.unreachable());
  expect([listFields().map(({ value }) => value), page.queryByRole('alert')]).toEqual([['500', '60.0'], null]);
});

test.each([
  ['stays in its row when the one above is deleted', 3, ['500', '44.0', '980', '60.0']],
  ['goes with its row when that is deleted', 1, ['500', '60.0', '980', '60.0']],
])('a brightness that is being typed %s', async (_, at, expected) => {
  await setPageLanguage(LocaleId.enUS);
  render(<Table />, { wrapper: PageLanguageProvider });
  fireEvent.click(page.getByRole('button', { name: 'Add One by One' }));
  const field = listFields()[at] ?? expect.unreachable();
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '44' } });
  fireEvent.click(page.getAllByRole('button', { name: 'Delete' })[0] ?? expect.unreachable());
  act(() => (document.activeElement as HTMLElement).blur());
  expect(listFields().map(({ value }) => value)).toEqual(expected);
});

test('what is being entered for a sensor does not reach the one that takes its place', async () => {
  await setPageLanguage(LocaleId.enUS);
  const table = { adjustMode: PlanChartStyle.line, rows: [], failedBrightnessInfo: { enable: 0, brightness: 50 } };
  const toWall = (...snList: string[]) =>
    ({ sensors: snList.map((sn) => ({ sn, id: 1, place: sn, table })) }) as unknown as WallSchedule;
  const view = render(<BrightnessTableSettings wall={toWall('A', 'B')} />, { wrapper: PageLanguageProvider });
  fireEvent.click(view.container.querySelector('[data-command=batch-add]') ?? expect.unreachable());
  expect(page.getByRole('dialog')).toBeTruthy();
  view.rerender(<BrightnessTableSettings wall={toWall('B')} />);
  expect(page.queryByRole('dialog')).toBeNull();
});

test('what is entered for many rows waits in its dialog while the device is busy, which would refuse it', async () => {
  await setPageLanguage(LocaleId.enUS);
  const table = { adjustMode: PlanChartStyle.line, rows: [], failedBrightnessInfo: { enable: 0, brightness: 50 } };
  const toWall = (obstacle?: string) => ({ sensors: [{ sn: 'A', id: 1, table }], obstacle }) as unknown as WallSchedule;
  const view = render(<BrightnessTableSettings wall={toWall()} />, { wrapper: PageLanguageProvider });
  fireEvent.click(view.container.querySelector('[data-command=batch-add]') ?? expect.unreachable());
  const ok = document.querySelector<HTMLButtonElement>('.action-dialog .ant-btn-primary') ?? expect.unreachable();
  expect(ok.disabled).toBe(false);
  view.rerender(<BrightnessTableSettings wall={toWall('The device is busy.')} />);
  expect([ok.disabled, ok.title]).toEqual([true, 'The device is busy.']);
});

test('what is entered for many rows stays in its dialog when the device refuses it', async () => {
  const { service, device } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const wall = { sensors: [{ ...structuredClone(device(BOX).lightSensorList[0]), sn: BOX, place: '1' }] };
  render(<BrightnessTableSettings wall={wall as unknown as WallSchedule} />, { wrapper: PageLanguageProvider });
  fireEvent.click(document.querySelector('[data-command=batch-add]') ?? expect.unreachable());
  const add = () => fireEvent.click(document.querySelector('.action-dialog .ant-btn-primary') ?? expect.unreachable());
  service.faults.add({ kind: 'refusal', code: 77, sn: BOX, times: 1 });
  add();
  expect((await page.findByRole('alert')).textContent).toMatch(/failed/);
  add();
  await expect.poll(() => page.queryByRole('dialog')).toBeNull();
});

const typeInto = (at: number, value: string) => () => {
  const field = listFields()[at] ?? expect.unreachable();
  act(() => field.focus());
  fireEvent.change(field, { target: { value } });
  act(() => field.blur());
};
const [DIM, BRIGHT] = [
  { lux: 20, brightness: 10 },
  { lux: 500, brightness: 60 },
];

test.each([
  ['the brightness of a row', [{ lux: 10, brightness: 35 }, BRIGHT], typeInto(3, '90'), '10/35 500/90'],
  ['a row behind a new one', [{ lux: 5, brightness: 5 }, DIM, BRIGHT], typeInto(1, '44'), '5/5 20/44 500/60'],
  ['the light of a row', [{ lux: 400, brightness: 35 }, BRIGHT], typeInto(2, '200'), '200/60 400/35'],
  [
    'a new row',
    [{ lux: 10, brightness: 35 }, BRIGHT],
    () => fireEvent.click(page.getByRole('button', { name: 'Add One by One' })),
    '10/35 500/60 980/60',
  ],
])('%s leaves what another console has set in the others', async (_, unseen, edit, expected) => {
  const { service, device } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const toRows = (rows: (typeof DIM)[]) =>
    service.happen(({ getDevice }) => {
      const [sensor = expect.unreachable()] = getDevice(BOX).lightSensorList;
      sensor.table = { ...sensor.table, rows };
    });
  toRows([DIM, BRIGHT]);
  await deviceManager.reloadSections(BOX, [DeviceStoreKey.lightSensorList]);
  const wall = { sensors: [{ ...structuredClone(device(BOX).lightSensorList[0]), sn: BOX, place: '1' }] };
  render(<BrightnessTableSettings wall={wall as unknown as WallSchedule} />, { wrapper: PageLanguageProvider });
  toRows(unseen);
  edit();
  const readRows = () =>
    device(BOX)
      .lightSensorList[0]?.table.rows.map(({ lux, brightness }) => `${lux}/${brightness}`)
      .join(' ');
  await expect.poll(readRows).toEqual(expected);
});
