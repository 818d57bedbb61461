// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import type { DeviceRecord } from '../../../foundation/types/device';
import { PageLanguageProvider } from '../../../foundation/ui/PageLanguage';
import { startSwiftLayout, swiftLayoutAtom } from '../edit/swiftLayout';
import { LedWallPage } from './LedWallPage';

const nothing = vi.hoisted(() => () => null);
vi.mock('../../../api/endpoints/cabinets', async (original) => ({
  ...(await original<object>()),
  putCabinetDeviceMapping: async () => ({ code: 0, message: '', data: undefined }),
}));
vi.mock('../../../screens/list/ScreenListPane', () => ({ ScreenListPane: nothing }));
vi.mock('./useOpenWall', () => ({ useOpenWall: () => ({ guid: 'W', sn: 'A', shares: [] }) }));
vi.mock('./WallAttributes', () => ({ WallAttributes: nothing }));
vi.mock('./WallBottom', () => ({ WallBottom: nothing }));
vi.mock('./WallEditor', () => ({ WallEditor: nothing }));

afterEach(cleanup);

test('a swift layout ends when a backup replaces the canvases and cabinets of its device', () => {
  const list = (status: DeviceBusinessState) =>
    useDeviceListStore.setState({ deviceList: [{ sn: 'A', status } as DeviceRecord] });
  list(DeviceBusinessState.businessFree);
  const router = createMemoryRouter([{ path: '*', element: <LedWallPage /> }]);
  render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  act(() => startSwiftLayout('A', [1]));
  act(() => list(DeviceBusinessState.isInTheCompressedLog));
  expect(swiftLayoutAtom.get()).toBeDefined();
  act(() => list(DeviceBusinessState.isApplyRestore));
  expect(swiftLayoutAtom.get()).toBeUndefined();
});
