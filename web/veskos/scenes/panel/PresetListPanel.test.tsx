// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { setDeviceReadiness } from '../../api/stores/projectDevices';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { LocaleId } from '../../foundation/messages/localeId';
import type { DeviceRecord } from '../../foundation/types/device';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { presetsAtom } from '../list/presets';
import { PresetListPanel } from './PresetListPanel';
import { closePresetDialog, presetDialogAtom } from './presetDialog';

beforeAll(() => setPageLanguage(LocaleId.enUS));

const list = (...serials: number[]) =>
  presetsAtom.set(
    serials.map((serial) => ({ serial, name: `Look ${serial}`, currentRegion: RegionUsage.none, sceneInfoList: [] })),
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

test('a late answer to a deletion leaves the ticks that were set since, and ends the selection when none is left', () => {
  openPanel();
  const confirmDeletion = () => {
    const dialog = presetDialogAtom.get();
    if (dialog?.kind === 'delete') dialog.onDeleted?.();
  };
  onTestFinished(closePresetDialog);
  fireEvent.click(findDelete() ?? expect.fail());
  act(() => list(2));
  act(confirmDeletion);
  expect(findDelete()?.textContent).toContain('(1)');
  act(() => list(3));
  expect(findDelete()?.textContent).toContain('(0)');
  act(confirmDeletion);
  expect(findDelete()).toBeNull();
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
