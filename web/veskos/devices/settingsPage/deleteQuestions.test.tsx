import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { readMediaAgain } from '../../desk/media/mediaLists';
import { useServiceReading } from '../../device/hooks/useServiceReading';
import { LocaleId } from '../../foundation/messages/localeId';
import { fileListState, picturePollingState, ptzSignalListState } from '../../foundation/stores/consoleAtoms';
import { mediaListAtom } from '../../foundation/stores/deskAtoms';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { PtzCameraListView } from '../consoleSettings/ptz/PtzCameraListView';
import { MediaServerList } from '../peripherals/media/MediaServerList';
import { useServerSelection } from '../peripherals/media/useServerSelection';
import { SmartFileList } from '../smartScreen/documents/SmartFileList';
import { StaticPictureManager } from '../smartScreen/pictures/StaticPictureManager';

// Pictures need a real browser.
vi.mock('../consoleSettings/ptz/ConsolePicture', () => ({ ConsolePicture: () => null }));

afterEach(cleanup);

function Servers() {
  const { readAgain, ...reading } = useServiceReading(readMediaAgain);
  return <MediaServerList {...reading} onRetry={readAgain} onSelect={useServerSelection()} />;
}

test.each([
  ['camera', PtzCameraListView, ptzSignalListState, []],
  ['document', SmartFileList, fileListState, { ...fileListState.get(), fileList: [] }],
  ['picture', StaticPictureManager, picturePollingState, { ...picturePollingState.get(), pictureList: [] }],
  ['media server', Servers, mediaListAtom, []],
] as const)('the question whether to delete a %s is not about the next one that gets its id', async (...row) => {
  const [, View, atom, none] = row;
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  render(<View />, { wrapper: PageLanguageProvider });
  const [remove = expect.unreachable()] = await screen.findAllByRole('button', { name: /^Delete/ });
  fireEvent.click(remove);
  const isAsked = () => screen.queryByRole('dialog') !== null;
  expect(isAsked()).toBe(true);
  const before = atom.get();
  act(() => atom.set(none as never));
  act(() => atom.set(before as never));
  expect(isAsked()).toBe(false);
});
