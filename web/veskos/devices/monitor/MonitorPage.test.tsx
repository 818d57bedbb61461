// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { LinkState } from '../../foundation/enums/interface';
import { ScreenType } from '../../foundation/enums/screen';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import type { MonitorAlarm } from '../../foundation/types/monitoring';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import type { LedScreenShare, NetPortRecord } from '../../foundation/types/topology';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../../screens/stores/screenStore';
import { toCabinetKey } from '../../workspace/wall/diagram/wallScene';
import { MonitorPage } from './MonitorPage';

// Without a factory the module is mocked automatically, so its functions do nothing and the page
// sends no requests from them.
vi.mock('../../api/endpoints/monitoring');
/**
 * Holds what the page last handed to the wall. It must be hoisted, since the mock factories below
 * are moved above the imports and could not reach an ordinary constant.
 */
const drawn = vi.hoisted(() => ({
  pick(_: { cabinet: { key: string }; isAdding: boolean }) {},
  outlines: new Map<string, string>(),
  readings: new Map<string, string>(),
}));
/**
 * The mocked hook spreads this object at each call, so a test sets its alarms by assigning them
 * before it renders.
 */
const reported = vi.hoisted(() => ({ alarms: [] as MonitorAlarm[] }));
vi.mock('../../workspace/wall/diagram/WallDiagram', () => ({
  WallDiagram({ onPick, look }: { onPick: typeof drawn.pick; look: Pick<typeof drawn, 'outlines' | 'readings'> }) {
    // The wall draws nothing and merely records its props at each render. Tests can thus pick a
    // cabinet and read outlines and readings without a canvas.
    Object.assign(drawn, { pick: onPick, outlines: look.outlines, readings: look.readings });
    return null;
  },
}));
vi.mock('../../workspace/wall/diagram/wallScene', async (original) => ({
  ...(await original<object>()),
  // The scene has one cabinet of device A at 41 degrees, whatever the stores hold. The rest of the
  // module stays real, because toCabinetKey is used by the tests.
  buildWallScene: () => ({ cabinets: [{ sn: 'A', key: 'A 1', record: { monitor: { temperature: 41 } } }] }),
}));
vi.mock('./useMonitorAlarms', () => ({ useMonitorAlarms: () => ({ ...reported, isLoaded: true, load() {} }) }));

afterEach(cleanup);

test('a question about the cabinets of a wall ends with that wall, whose place another one may take', async () => {
  await setPageLanguage(LocaleId.enUS);
  // Replaces the whole list of walls, so a name left out is a wall removed.
  const list = (...ids: string[]) =>
    useScreenStore.setState({
      screenList: ids.map((id) => ({ id, name: id, type: ScreenType.LED, isSuperScreen: false }) as ScreenListItem),
    });
  list('Left', 'Right');
  const { container } = render(<MonitorPage />, { wrapper: PageLanguageProvider });
  // Nothing was picked before this click, so the question concerns the wall as a whole.
  fireEvent.click(container.querySelector('[data-command=clean]') ?? expect.unreachable());
  expect(screen.getByRole('dialog')).toBeTruthy();
  // Losing the other wall must not close the question.
  act(() => list('Left'));
  expect(screen.queryByRole('dialog')).toBeTruthy();
  // Right now stands at the first place, where Left was. A page that remembered the place instead
  // of the id would keep the question open and aim it at the wrong wall.
  act(() => list('Right'));
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('a question about chosen cabinets is never answered for all, once those have left the wall', async () => {
  await setPageLanguage(LocaleId.enUS);
  const wall = { id: 'Left', name: 'Left', type: ScreenType.LED, isSuperScreen: false } as ScreenListItem;
  useScreenStore.setState({ screenList: [wall] });
  // Puts just these cabinets on the wall. The share carries only the fields this test needs, hence
  // the cast.
  const place = (...ids: number[]) => {
    const topologyList = ids.map((cabinetID) => ({ cabinetID }));
    const share = { guid: 'Left', sn: 'A', canvasInfoList: [{ topologyList }] } as unknown as LedScreenShare;
    useLedScreenStore.setState({ ledScreenList: [share] });
  };
  place(1, 2);
  const { container } = render(<MonitorPage />, { wrapper: PageLanguageProvider });
  // Called as the wall would do on a click. It changes state outside an event of the testing
  // library, so it needs act.
  act(() => drawn.pick({ cabinet: { key: toCabinetKey('A', 1) }, isAdding: false }));
  fireEvent.click(container.querySelector('[data-command=clean]') ?? expect.unreachable());
  expect(screen.queryByRole('dialog')).toBeTruthy();
  // Cabinet 1, the chosen one, leaves while 2 stays. With the choice now empty, an open question
  // could be taken to mean all cabinets, so it has to close.
  act(() => place(2));
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('nothing is called sound behind a device that has gone', async () => {
  await setPageLanguage(LocaleId.enUS);
  useScreenStore.setState({
    screenList: [{ id: 'Left', name: 'Left', type: ScreenType.LED, isSuperScreen: false } as ScreenListItem],
  });
  // A report without records or cabinet states is what lets the cabinet count as sound while its
  // device is online.
  reported.alarms = [{ sn: 'A', monitorAlarmInfo: { records: [], cabinetStates: [] } } as unknown as MonitorAlarm];
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  // This one port with a normal link accounts for the single blue mark counted below.
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.netPortList, [
    { netportID: 0, netportIndex: 0, linkState: LinkState.normalLink } as NetPortRecord,
  ]);
  // Takes 1 for online and 0 for offline, and leaves everything else about the device unchanged.
  const list = (online: number) =>
    useDeviceListStore.setState({ deviceList: [{ sn: 'A', deviceName: 'Sender', online } as DeviceRecord] });
  list(1);
  const { container } = render(<MonitorPage />, { wrapper: PageLanguageProvider });
  const linked = () => container.querySelectorAll('[data-colour=blue]').length;
  // The marks must be there first, or their absence after the device has gone would prove nothing.
  expect([drawn.outlines.size, linked()]).toEqual([1, 1]);
  expect([...drawn.readings.values()]).toEqual(['41 °C']);
  // Only the online state changes. The alarms and the port keep their last good values, so the
  // page itself has to stop trusting them.
  act(() => list(0));
  expect([drawn.outlines.size, linked()]).toEqual([0, 0]);
  expect(container.querySelector('[data-device=A]')?.textContent).toContain('Offline');
});
