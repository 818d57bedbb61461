import '../../../../tests/support/drawnInProcess';
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { sourceTabAtom } from '../../device/sources/sourceTabs';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { activateScreen } from '../../layers/actions/activateScreen';
import { SourceLibrary } from './SourceLibrary';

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
