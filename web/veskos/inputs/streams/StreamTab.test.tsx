import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { upload } from '../../../../tests/support/modelBench';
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

async function openTab() {
  const console = await startLiveConsole();
  await showPageLanguage(LocaleId.enUS);
  render(<Tab />, { wrapper: PageLanguageProvider });
  fireEvent.click(page.getByText('Advanced'));
  const port = page.getByLabelText<HTMLInputElement>('Primary OPT: Port');
  function type(value: string): void {
    fireEvent.change(port, { target: { value } });
    fireEvent.blur(port);
  }
  const readAddress = () =>
    [...page.getByLabelText('Primary OPT: Destination IP').querySelectorAll('input')]
      .map(({ value }) => value)
      .join('.');
  return { ...console, port, type, readAddress, interfaceId: findInput()?.interfaceId ?? 0 };
}

test('a port that was typed stays until it is applied, while another console gives the stream a new address', async () => {
  const { other, port, type, readAddress } = await openTab();
  type('6100');
  const { interfaceId, streamInfo } = findInput() ?? expect.unreachable();
  const endpoint = { interfaceId, role: PortRole.main, port: 5004, destIp: '239.9.9.9', srcIp: '0.0.0.0' };
  const { colorSpace = 0, colorDepth = 0 } = streamInfo ?? {};
  const format = { colorSpace, colorDepth, SSRC: 0, packetType: 96, packetReadSchedual: 0, packetMode: 0 };
  const thumbTiming = { width: 1920, height: 1080, frame: 60, interlaced: 0, standardType: 0 };
  await act(async () =>
    other('PUT interface/stream', { sn: BOX, body: { streamInfo: [endpoint], ...format, thumbTiming } as never }),
  );
  await expect.poll(readAddress).toBe('239.9.9.9');
  expect(port.value).toBe('6100');
});

test('an SDP file replaces what was typed, also one with the name of the last', async () => {
  const { other, port, type, readAddress, interfaceId } = await openTab();
  async function give(address: string): Promise<void> {
    const text = [
      ...['v=0', 'o=- 1 1 IN IP4 10.0.0.7', 's=Camera', 't=0 0', 'm=video 5555 RTP/AVP 96', `c=IN IP4 ${address}/32`],
      'a=rtpmap:96 raw/90000',
      'a=fmtp:96 sampling=RGB; width=1920; height=1080; exactframerate=60; depth=8',
    ].join('\r\n');
    const fields = { interfaceIds: JSON.stringify([{ interfaceId }]) };
    const form = upload('feed.sdp', Buffer.from(text), fields);
    await act(async () => void other('PUT interface/sdp-file', { sn: BOX, form }));
    await expect.poll(readAddress).toBe(address);
  }
  type('6100');
  await give('239.9.9.1');
  expect(port.value).toBe('5555');

  type('6200');
  await act(async () => void other('DELETE interface/sdp-file', { sn: BOX, body: [{ interfaceId }] }));
  await expect.poll(() => findInput()?.fileInfo?.fileName).toBe('');
  // Without the file the input keeps its stream.
  expect(port.value).toBe('6200');
  await give('239.9.9.2');
  expect(port.value).toBe('5555');
});
