import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { ScreenType } from '../../foundation/enums/screen';
import { useScreenStore } from '../../screens/stores/screenStore';
import { PlanPage } from './PlanPage';

// What the page has that asks for a whole browser: the library of its charts, and a clock in a thread of its own.
vi.mock('./log/PlanHistory', () => ({ PlanHistory: () => null }));
vi.mock('./startSchedule', async (original) => ({
  ...(await original<object>()),
  refreshLightSensors: () => () => {},
}));

afterEach(cleanup);

test('the editor of a plan stays open when a key of the desk selects another screen', async () => {
  await startLiveScreens();
  const { allScreen } = useScreenStore.getState();
  const wall = allScreen.find(({ type }) => type === ScreenType.LED) ?? expect.unreachable();
  const other = { ...wall, guid: 'other', name: 'Other wall' };
  useScreenStore.setState({ allScreen: [other, ...allScreen], currentScreen: wall });
  render(<PlanPage />);
  const create = () => document.querySelector('[data-command=create-plan]');
  await expect.poll(() => create()?.hasAttribute('disabled')).toBe(false);
  fireEvent.click(create() ?? expect.unreachable());
  expect(document.querySelector('[role=dialog]')).not.toBeNull();
  act(() => useScreenStore.setState({ currentScreen: other }));
  expect(document.querySelector('[role=dialog]')).not.toBeNull();
  expect(document.querySelector('.plan-page .screen')?.textContent).toContain(wall.name);
});
