import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { sourceTabAtom } from '../../device/sources/sourceTabs';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { activateScreen } from '../../layers/actions/activateScreen';
import { AttributeSide } from '../attributes/AttributeSide';
import { BackgroundTab } from './background/BackgroundTab';
import { SourceLibrary } from './SourceLibrary';

// Pictures need a real browser.
vi.mock('./TilePicture', () => ({ TilePicture: () => null }));

afterEach(cleanup);

test('a device stands once among the OSDs, with its presets and its images, and says once that it is offline', async () => {
  setPageLanguage(LocaleId.enUS);
  const { service } = await startLiveConsole();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  sourceTabAtom.set(LayerSourceTabLabel.OSDPicture);
  render(<SourceLibrary />, { wrapper: PageLanguageProvider });
  await screen.findAllByText('Headline');
  expect(document.querySelectorAll('.device-gallery')).toHaveLength(2);
  expect(screen.getAllByText(readDeviceBaseInfo(A)?.deviceName ?? expect.unreachable())).toHaveLength(1);
  service.cause(B, 'condition', { online: 0 });
  expect(await screen.findAllByText('The device is offline.')).toHaveLength(1);
});

test.each([
  ['the backgrounds', () => <BackgroundTab snList={[]} search="" />, 'Solid Color'],
  ['the properties', AttributeSide, 'Layer Presets'],
])('the tab that was chosen for %s is open again after another page', async (_, View, name) => {
  setPageLanguage(LocaleId.enUS);
  await startLiveConsole();
  const { unmount } = render(<View />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('tab', { name }));
  unmount();
  render(<View />, { wrapper: PageLanguageProvider });
  expect(screen.getByRole('tab', { name, selected: true })).toBeDefined();
});

test.each([
  [LayerSourceTabLabel.Screen, 'Right wing'],
  [LayerSourceTabLabel.Gallery, 'Dusk'],
  [LayerSourceTabLabel.OSDPicture, 'Headline'],
])('a search in the tab %s finds what is folded away, and leaves it folded', async (tab, name) => {
  setPageLanguage(LocaleId.enUS);
  await startLiveConsole();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  sourceTabAtom.set(tab);
  render(<SourceLibrary />, { wrapper: PageLanguageProvider });
  const search = await screen.findByRole('textbox', { name: 'Search sources' });
  for (const header of document.querySelectorAll('.source-device-item[aria-expanded=true]')) fireEvent.click(header);
  expect(document.querySelector(`[data-name="${name}"]`)).toBeNull();
  fireEvent.change(search, { target: { value: name } });
  expect(document.querySelector(`[data-name="${name}"]`)).not.toBeNull();
  fireEvent.change(search, { target: { value: '' } });
  expect(document.querySelector(`[data-name="${name}"]`)).toBeNull();
});
