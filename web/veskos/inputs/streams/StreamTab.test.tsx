import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { PortRole } from '../../foundation/enums/ports';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { StreamTab } from './StreamTab';

const BOX = 'SIM25116A';

afterEach(cleanup);

const findInput = () => readDeviceInterfaceList(BOX).find(({ streamInfo }) => streamInfo);

function Tab() {
  useDeviceSection(BOX, DeviceStoreKey.interfaceList);
  const input = findInput();
  return input && <StreamTab record={{ ...input, sn: BOX }} />;
}

test('a port that was typed stays until it is applied, while another console gives the stream a new address', async () => {
  const { other } = await startLiveConsole();
  await showPageLanguage(LocaleId.enUS);
  render(<Tab />, { wrapper: PageLanguageProvider });
  fireEvent.click(page.getByText('Advanced'));
  const port = page.getByLabelText<HTMLInputElement>('Primary OPT: Port');
  fireEvent.change(port, { target: { value: '6100' } });
  fireEvent.blur(port);

  const { interfaceId, streamInfo } = findInput() ?? expect.unreachable();
  const endpoint = { ...{ interfaceId, role: PortRole.main, port: 5004 }, destIp: '239.9.9.9', srcIp: '0.0.0.0' };
  const { colorSpace = 0, colorDepth = 0 } = streamInfo ?? {};
  const format = { colorSpace, colorDepth, SSRC: 0, packetType: 96, packetReadSchedual: 0, packetMode: 0 };
  const thumbTiming = { ...{ width: 1920, height: 1080, frame: 60 }, interlaced: 0, standardType: 0 };
  await act(async () =>
    other('PUT interface/stream', { sn: BOX, body: { streamInfo: [endpoint], ...format, thumbTiming } as never }),
  );
  const readAddress = () =>
    [...page.getByLabelText('Primary OPT: Destination IP').querySelectorAll('input')]
      .map(({ value }) => value)
      .join('.');
  await expect.poll(readAddress).toBe('239.9.9.9');
  expect(port.value).toBe('6100');
});
