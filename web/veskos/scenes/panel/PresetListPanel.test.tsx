// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { LocaleId } from '../../foundation/messages/localeId';
import type { DeviceRecord } from '../../foundation/types/device';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { presetsAtom } from '../list/presets';
import { PresetListPanel } from './PresetListPanel';

beforeAll(() => setPageLanguage(LocaleId.enUS));

const list = (...serials: number[]) =>
  presetsAtom.set(
    serials.map((serial) => ({ serial, name: `Look ${serial}`, currentRegion: RegionUsage.none, sceneInfoList: [] })),
  );

test('a new preset does not take over the tick of the deleted one whose number it gets', () => {
  onTestFinished(() => useDeviceListStore.setState(useDeviceListStore.getInitialState()));
  onTestFinished(() => presetsAtom.set([]));
  onTestFinished(cleanup);
  useDeviceListStore.setState({ deviceList: [{ sn: 'A' } as DeviceRecord] });
  list(1, 2);
  render(<PresetListPanel />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: /select presets/i }));
  fireEvent.click(screen.getByRole('checkbox'));
  const readDelete = () => screen.getByRole('button', { name: /^delete/i }).textContent;
  expect(readDelete()).toContain('(2)');
  act(() => list(1));
  act(() => list(1, 2));
  expect(readDelete()).toContain('(1)');
});
