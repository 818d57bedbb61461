// Changes that a view makes by itself, without an action that others could call. So its control is pressed here.
import '../drawnInProcess';
import { fireEvent, render } from '@testing-library/react';
import { createElement, type ReactElement } from 'react';
import { expect } from 'vitest';
import { getDeviceClockInfo } from '../../../web/veskos/device/core/deviceClock';
import { MonitoredDevices } from '../../../web/veskos/devices/monitor/MonitoredDevices';
import { OutputOptModePanel } from '../../../web/veskos/devices/outputs/OutputOptModePanel';
import { ClockSection } from '../../../web/veskos/devices/settings/ClockSection';
import { St2110SettingsPanel } from '../../../web/veskos/devices/streams/St2110SettingsPanel';
import { LocaleId } from '../../../web/veskos/foundation/messages/localeId';
import { readDeviceInterfaceList } from '../../../web/veskos/foundation/stores/readDeviceSections';
import { PageLanguageProvider, showPageLanguage } from '../../../web/veskos/foundation/ui/PageLanguage';
import { MacSettingsPanel } from '../../../web/veskos/inputs/attributes/MacSettingsPanel';
import { ResetHdrButton } from '../../../web/veskos/inputs/attributes/ResetHdrButton';
import { ScreenOutputParamSection } from '../../../web/veskos/screens/panels/ScreenOutputParamSection';
import { readScreen } from '../../../web/veskos/screens/stores/screenStore';
import { A, MAIN } from '../showBench';
import type { Acts } from './loseAnswers';
import { WALL_DEVICE } from './wallActs';

const findConnector = (sn: string, id: number) => {
  const found = readDeviceInterfaceList(sn).find(({ interfaceId }) => interfaceId === id);
  return { ...(found ?? expect.unreachable()), sn };
};

/** Draws a view, presses one of its controls and leaves the view, which the change has to outlive. */
const press = (draw: () => ReactElement, control: string) => async () => {
  await showPageLanguage(LocaleId.enUS);
  const { container, unmount } = render(draw(), { wrapper: PageLanguageProvider });
  fireEvent.click(container.querySelector(control) ?? expect.unreachable(control));
  unmount();
};

const monitored = () => {
  const settings = { isErrorBitOn: true, isFanOn: true };
  const alarms = [{ sn: WALL_DEVICE, monitorAlarmInfo: [], settings }] as never;
  return createElement(MonitoredDevices, { alarms, onChange: () => undefined });
};
const inputSettings = () => createElement(MacSettingsPanel, { record: findConnector(A, 1), obstacle: undefined });

export const VIEW_ACTS = {
  'POST node/fec': press(
    () => createElement(St2110SettingsPanel, { record: findConnector(WALL_DEVICE, 5) }),
    '[data-field="fecEnable"] button',
  ),
  'POST interface/sendmode': press(
    () => createElement(OutputOptModePanel, { sn: WALL_DEVICE }),
    '[aria-pressed=false], [aria-checked=false], input:not(:checked)',
  ),
  'PUT interface/compatibility-mode': press(inputSettings, '[role="switch"]'),
  'PUT interface/reset/hdr': press(() => createElement(ResetHdrButton, { record: findConnector(A, 1) }), 'button'),
  'PUT screen/reset/hdr': press(
    () => createElement(ScreenOutputParamSection, { screen: readScreen(MAIN) ?? expect.unreachable() }),
    'button[aria-label="Reset the HDR parameters"]',
  ),
  'PUT node/clock': async () => {
    await getDeviceClockInfo(A);
    return press(() => createElement(ClockSection, { sn: A }), '[data-command="take-over-time"]')();
  },
  'POST vexhub/monitor/error-bit-enable': press(monitored, '[data-switch="monitor-control-error-bit"]'),
  'POST vexhub/monitor/fan-enable': press(monitored, '[data-switch="monitor-control-fan"]'),
  'POST vexhub/node/beacon': press(monitored, '[data-switch="monitor-control-beacon"]'),
} satisfies Acts;
