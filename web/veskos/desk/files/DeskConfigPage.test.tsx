// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { loadConfigList } from './configList';
import { DeskConfigPage } from './DeskConfigPage';

vi.mock('./configList', async (importOriginal) => ({
  ...(await importOriginal<typeof import('./configList')>()),
  loadConfigList: vi.fn(async () => undefined),
}));

test('a hardware console lists the configurations of its own desk also before a project is open', () => {
  vi.spyOn(ConfigManage, 'getCfg').mockReturnValue({ runtime: ConsoleType.orlanpro });
  onTestFinished(() => {
    cleanup();
    vi.restoreAllMocks();
    CustomConfigStore.setState(CustomConfigStore.getInitialState(), true);
    useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
  });
  render(<RouterProvider router={createMemoryRouter([{ path: '*', element: <DeskConfigPage /> }])} />);
  expect(useConsoleConfigStore.getState().consoleType).toBe(ConsoleType.orlanpro);
  expect(loadConfigList).toHaveBeenCalledOnce();
});
