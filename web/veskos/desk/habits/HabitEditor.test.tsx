/*
 * Runs the habit editor against a simulated console and checks two things: that a held page key is
 * released on the desk even after a change of habit, and that a refused kind of sources is taken
 * back. The two panels are mocked to draw nothing and to hand their props to `panel` and
 * `chooseKind`, through which the tests act as the operator.
 */
import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { isPageKeyMode } from '../keys/definitions';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import type { BusinessSettingsPanelProps } from './BusinessSettingsPanel';
import { HabitEditor } from './HabitEditor';

interface Panel {
  keyList: readonly KeyArea[];
  /**
   * Optional because the editor passes it only while its habit is in use, whereas `onKeyUp` is
   * there in any case.
   */
  onKeyDown?(key: KeyButton): void;
  onKeyUp(key: KeyButton): void;
}

let panel: Panel | undefined;

let chooseKind: BusinessSettingsPanelProps['onChangeSourceType'] | undefined;

// Vitest moves these mocks above the imports. The variables are assigned only when a mocked
// component renders, by which time they exist.
vi.mock('./BusinessSettingsPanel', () => ({
  BusinessSettingsPanel({ onChangeSourceType }: BusinessSettingsPanelProps) {
    chooseKind = onChangeSourceType;
    return null;
  },
}));
vi.mock('./BusinessListSync', () => ({ BusinessListSync: () => null }));
vi.mock('../panel/KeyPanelView', () => ({
  KeyPanelView(props: Panel) {
    panel = props;
    return null;
  },
}));

afterEach(cleanup);

test('a page key comes up again on the desk, also when its habit has gone out of use while it was held', async () => {
  const { service, readSent } = await startLiveConsole();
  const config = service.state.desk.configs.find(({ deviceModel }) => deviceModel === ConsoleDeviceModel.orlan);
  const habit = { id: 2, configId: config?.configID ?? 0, defaultHabit: false, keyPositions: [] };
  // The same habit is both selected and active, so the editor counts it as in use and accepts
  // presses.
  const desk = { consoleType: ConsoleType.orlan, selectedHabitConfig: habit, activeHabitConfig: habit };
  useConsoleConfigStore.setState(desk);
  render(<HabitEditor />);
  const findPageKey = () =>
    panel?.keyList.flatMap(({ children }) => children).find(({ keyMode }) => isPageKeyMode(keyMode));
  await expect.poll(findPageKey).toBeDefined();
  const key = findPageKey() ?? expect.unreachable();

  panel?.onKeyDown?.(key);
  // The new active id differs from the selected one, so the next render withdraws `onKeyDown`. The
  // release below goes through the props of that render.
  act(() => useConsoleConfigStore.setState({ activeHabitConfig: { ...habit, id: 3 } }));
  panel?.onKeyUp(key);
  await expect
    .poll(() => readSent('PUT vexhub/video-station/key/response-state'))
    .toEqual([{ state: 0 }, { state: 1 }]);
  const presses = [0, 1].map((state) => [{ key: key.key, state }]);
  expect(readSent('PUT vexhub/video-station/key/action')).toEqual(presses);
});

test('the kind of sources goes back when a small console has not taken another one', async () => {
  const { service } = await startLiveConsole();
  const miniSn = 'SIM29711A';
  const configId = service.state.devices[miniSn]?.desk?.configs[0]?.configID ?? 0;
  const habit = { id: 2, configId, defaultHabit: false, keyPositions: [] };
  useConsoleConfigStore.setState({
    consoleType: ConsoleType.orlanmini,
    orlanminiSelectedSn: miniSn,
    currentAttrIndex: Tab.InputSource,
    selectedHabitConfig: habit,
    activeHabitConfig: habit,
  });
  render(<HabitEditor />);
  await expect.poll(() => panel?.keyList.some(({ areaType }) => areaType === CommandCategory.input)).toBe(true);
  // Added only once the keys are drawn, so that it is the change of kind that is refused.
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT vexhub/video-station/key/custom' });
  // Both steps share one `act`, so the callback still comes from the render in which the input
  // sources were chosen. That is the kind it remembers and returns to.
  act(() => {
    useConsoleConfigStore.setState({ currentAttrIndex: Tab.Screen });
    chooseKind?.(Tab.Screen);
  });
  await expect.poll(() => useConsoleConfigStore.getState().currentAttrIndex).toBe(Tab.InputSource);
});
