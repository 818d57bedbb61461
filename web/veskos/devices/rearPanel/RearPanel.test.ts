/*
 * Checks against a live console that followStates fills in the signals once the cards arrive after
 * their connectors.
 */
import '../../../../tests/support/drawnInProcess';
import { expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { PanelPicture } from './panelPicture';
import { followStates } from './RearPanel';
import { readPanelDevice } from './readPanelDevice';

const A = 'SIM30006A';

test('a card that is reported after its connectors shows their signals', async () => {
  await startLiveConsole();
  const cards = readDeviceSubcardList(A);
  // The id is taken while the cards are still there, as it is read through them.
  const { uuid = '' } = readPanelDevice(A).subcards.flatMap(({ connectors }) => connectors)[0] ?? {};
  const putCards = (list: readonly (typeof cards)[number][]) =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.subcardList, () => [...list]);
  putCards([]);
  const picture = new PanelPicture();
  // Following shows the states at once, here still without cards. The function it returns ends the
  // watch after the test, and a missing one fails it.
  onTestFinished(followStates(A, picture) ?? expect.unreachable());
  expect(picture.read(uuid)).toBeUndefined();
  putCards(cards);
  expect(picture.read(uuid)).toBe('haveSignal');
});
