// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import type { DeviceRecord } from '../../../foundation/types/device';
import { PageLanguageProvider } from '../../../foundation/ui/PageLanguage';
import { useScreenStore } from '../../../screens/stores/screenStore';
import { startSwiftLayout, swiftLayoutAtom } from '../edit/swiftLayout';
import { LedWallPage } from './LedWallPage';

/**
 * Vitest lifts vi.mock above the imports, so whatever a mock factory uses has to be lifted with
 * vi.hoisted as well.
 */
const nothing = vi.hoisted(() => () => null);
vi.mock('../../../api/endpoints/cabinets', async (original) => ({
  ...(await original<object>()),
  // Answers with success at once, so no request leaves the test; the other endpoints of the module
  // stay as they are.
  putCabinetDeviceMapping: async () => ({ code: 0, message: '', data: undefined }),
}));
vi.mock('../../../screens/list/ScreenListPane', () => ({ ScreenListPane: nothing }));
/**
 * One shared object that a test changes in place. The mocked hook copies it on each call, so a
 * change reaches the page at its next render.
 */
const wall = vi.hoisted(() => ({ guid: 'W', sn: 'A', shares: [] }));
vi.mock('./useOpenWall', () => ({ useOpenWall: () => ({ ...wall }) }));
vi.mock('./WallAttributes', () => ({ WallAttributes: nothing }));
vi.mock('./WallBottom', () => ({ WallBottom: nothing }));
// The canvas stands for the view: whether the element is still the same one tells whether React
// kept the editor or mounted a new one.
vi.mock('./WallEditor', () => ({ WallEditor: () => <canvas /> }));

afterEach(cleanup);

function renderPage() {
  const router = createMemoryRouter([{ path: '*', element: <LedWallPage /> }]);
  return render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
}

// Each row changes one half of the key that the page gives the editor, the guid or the sn, to show
// that either alone is enough.
test.each([{ guid: 'V' }, { sn: 'B' }])(
  'another wall, or the part of another device, gets a view of its own: %o',
  (other) => {
    const { container } = renderPage();
    const findView = () => container.querySelector('canvas');
    const before = findView();
    const old = { ...wall };
    onTestFinished(() => void Object.assign(wall, old));
    // The page listens to the selected id, so this draws it again while the wall stays the same.
    // The view must survive that.
    act(() => useScreenStore.setState({ selectedId: 'another' }));
    expect(findView()).toBe(before);
    Object.assign(wall, other);
    // The changed wall object notifies nobody, so another selected id is needed to make the page
    // read it.
    act(() => useScreenStore.setState({ selectedId: 'the next' }));
    expect(findView()).not.toBe(before);
  },
);

test('a swift layout ends when a backup replaces the canvases and cabinets of its device', () => {
  const list = (status: DeviceBusinessState) =>
    useDeviceListStore.setState({ deviceList: [{ sn: 'A', status } as DeviceRecord] });
  list(DeviceBusinessState.businessFree);
  renderPage();
  act(() => startSwiftLayout('A', [1]));
  // A busy state by itself must not end the layout. It is still there while the log is compressed
  // and goes once a restore is applied.
  act(() => list(DeviceBusinessState.isInTheCompressedLog));
  expect(swiftLayoutAtom.get()).toBeDefined();
  act(() => list(DeviceBusinessState.isApplyRestore));
  expect(swiftLayoutAtom.get()).toBeUndefined();
});
