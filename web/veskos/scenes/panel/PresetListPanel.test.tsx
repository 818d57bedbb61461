// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { setDeviceReadiness } from '../../api/stores/projectDevices';
import type { SceneInfo } from '../../device/presets/presetList';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { LocaleId } from '../../foundation/messages/localeId';
import type { DeviceRecord } from '../../foundation/types/device';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { deleteScenes } from '../list/changePresets';
import { presetsAtom } from '../list/presets';
import { PresetDialogs } from './PresetDialogs';
import { PresetItem } from './PresetItem';
import { PresetListPanel } from './PresetListPanel';
import { closePresetDialog } from './presetDialog';

vi.mock('../list/changePresets', async (original) => ({ ...(await original<object>()), deleteScenes: vi.fn() }));

beforeAll(() => setPageLanguage(LocaleId.enUS));

const list = (...serials: number[]) =>
  presetsAtom.set(
    serials.map((serial) => ({
      serial,
      name: `Look ${serial}`,
      currentRegion: RegionUsage.none,
      sceneInfoList: [{ guid: `${serial}`, screens: [] } as unknown as SceneInfo],
    })),
  );

function openPanel(): void {
  onTestFinished(() => useDeviceListStore.setState(useDeviceListStore.getInitialState()));
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  useDeviceListStore.setState({ deviceList: [{ sn: 'A' } as DeviceRecord] });
  list(1, 2);
  render(<PresetListPanel />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: /select presets/i }));
  fireEvent.click(screen.getByRole('checkbox'));
}

const findDelete = () => screen.queryByRole('button', { name: /^delete/i });

test('a new preset does not take over the tick of the deleted one whose number it gets', () => {
  openPanel();
  const readDelete = () => findDelete()?.textContent;
  expect(readDelete()).toContain('(2)');
  act(() => list(1));
  act(() => list(1, 2));
  expect(readDelete()).toContain('(1)');
});

test('a deletion ends the selection, but not once its question is closed: the next press would load a preset', async () => {
  openPanel();
  render(<PresetDialogs />, { wrapper: PageLanguageProvider });
  let answer = () => {};
  vi.mocked(deleteScenes).mockImplementation(() => new Promise((resolve) => (answer = () => resolve(undefined))));
  const confirmDeletion = () => {
    fireEvent.click(findDelete() ?? expect.fail());
    fireEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name: /^delete/i }));
  };
  confirmDeletion();
  act(closePresetDialog);
  act(() => list(3));
  await act(async () => answer());
  expect(findDelete()?.textContent).toContain('(0)');

  fireEvent.click(screen.getByRole('checkbox'));
  confirmDeletion();
  await act(async () => answer());
  expect(findDelete()).toBeNull();
});

test('after a press on a preset, Enter presses no button that was used before', () => {
  openPanel();
  const [preset] = presetsAtom.get();
  if (!preset) expect.unreachable();
  const state = { hasPicture: false, showsSerial: true, obstacle: undefined, isLoading: false };
  render(<PresetItem preset={preset} {...state} onTick={() => {}} />, { wrapper: PageLanguageProvider });
  findDelete()?.focus();
  // The preset takes no focus either, so that the arrows still move the selected layers.
  expect(fireEvent.mouseDown(screen.getByText('Look 1'))).toBe(false);
  expect(document.activeElement).toBe(document.body);
});

test('the list does not say that there are no presets before a device has given them', () => {
  onTestFinished(() => useDeviceListStore.setState(useDeviceListStore.getInitialState()));
  onTestFinished(() => setDeviceReadiness('A', undefined));
  onTestFinished(cleanup);
  useDeviceListStore.setState({ deviceList: [{ sn: 'A', online: DeviceOnlineState.online } as DeviceRecord] });
  render(<PresetListPanel />, { wrapper: PageLanguageProvider });
  const isEmpty = () => screen.queryByText(/no presets yet/i) !== null;
  expect(isEmpty()).toBe(false);
  act(() => setDeviceReadiness('A', { stage: 'ready' }));
  expect(isEmpty()).toBe(true);
});
