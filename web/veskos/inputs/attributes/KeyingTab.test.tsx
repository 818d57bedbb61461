import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { findInterface } from '../../device/timing/connectorLabel';
import { CutoutType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { inputKeyingSection } from './inputKeying';
import { KeyingTab } from './KeyingTab';

vi.mock('../../foundation/logging/logger');
vi.mock('../live/SourcePicture', () => ({ SourcePicture: () => null }));

const INPUT = 3;

afterEach(cleanup);

function Tab() {
  const record = useDeviceSection(A, DeviceStoreKey.interfaceList)?.find(({ interfaceId }) => interfaceId === INPUT);
  return record ? <KeyingTab record={{ ...record, sn: A }} /> : null;
}

test('another kind of key ends the pick, and the cursor goes from the picture', async () => {
  const { device, readSent } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const held = () => device(A).interfaceList.find(({ interfaceId }) => interfaceId === INPUT)?.cutout;
  const record = findInterface(A, INPUT) ?? expect.unreachable();
  await inputKeyingSection.setting.set([{ ...record, sn: A }], (cutout) => ({ ...cutout, enable: OnOff.on }));

  const screen = render(<Tab />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: 'Pick' }));
  await expect.poll(() => held()?.cursor.enable).toBe(OnOff.on);
  fireEvent.click(screen.getByText('Smart'));
  await expect.poll(() => held()?.type).toBe(CutoutType.intelligent);
  await screen.findByRole('button', { name: 'Pick' });
  // The device is told by the kind for which the pick began.
  const told = readSent('PUT interface/cutout/color').at(-1);
  expect(told).toMatchObject({ type: CutoutType.color, cursor: { enable: OnOff.off } });
  expect(held()?.cursor.enable).toBe(OnOff.off);

  fireEvent.click(screen.getByRole('button', { name: 'Pick' }));
  await screen.findByRole('button', { name: 'Cancel' });
  fireEvent.click(screen.getByRole('button', { name: 'Reset: DSK' }));
  await screen.findByRole('button', { name: 'Pick' });
});
