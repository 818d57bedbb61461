// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { PlanChartStyle } from '../../../foundation/enums/schedule';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import type { WallSchedule } from '../useWallSchedule';
import { BrightnessStrategyTablePanel, BrightnessTableSettings } from './BrightnessStrategyTablePanel';

afterEach(cleanup);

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
      onDataChange={setRows}
      onFailedBrightnessChange={() => {}}
    />
  );
}

test('both values of a row can be typed one after the other', async () => {
  await setPageLanguage(LocaleId.enUS);
  render(<Table />, { wrapper: PageLanguageProvider });
  const [lux, brightness] = page.getAllByRole<HTMLInputElement>('spinbutton');
  if (!lux || !brightness) expect.unreachable();
  act(() => lux.focus());
  fireEvent.change(lux, { target: { value: '30' } });
  act(() => brightness.focus());
  expect(document.activeElement).toBe(brightness);
  fireEvent.change(brightness, { target: { value: '15' } });
  act(() => brightness.blur());
  expect(page.getAllByRole<HTMLInputElement>('spinbutton').map(({ value }) => value)).toEqual(
    expect.arrayContaining(['30', '15.0', '500', '60.0']),
  );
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
