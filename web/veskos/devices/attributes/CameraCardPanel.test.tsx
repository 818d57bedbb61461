import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { LocaleId } from '../../foundation/messages/localeId';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { CameraCardPanel } from './CameraCardPanel';

vi.mock('./AttributePanel', () => ({ AttributePanel: ({ children }: { children: ReactNode }) => children }));

afterEach(cleanup);

test('a camera card that has not answered is asked again', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'disconnect', endpoint: 'GET node/ipc/card', times: 1 });
  const { slotId, modelId } = readDeviceSubcardList(A)[0] ?? expect.unreachable();
  const { container } = render(<CameraCardPanel sn={A} slotId={slotId} modelId={modelId} />);
  await expect.poll(() => container.querySelector('[role=alert]')).not.toBeNull();
  await expect.poll(() => container.querySelector('[role=alert]')).toBeNull();
  expect(container.textContent).toContain('192.0.2.10');
});

test('a camera card whose device is away says so, is asked once that is back, and keeps its address when it goes', async () => {
  const { service } = await startLiveConsole();
  const { slotId, modelId } = readDeviceSubcardList(A)[0] ?? expect.unreachable();
  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => deviceManager.canLoad(A)).toBe(false);
  await showPageLanguage(LocaleId.enUS);
  const { container } = render(<CameraCardPanel sn={A} slotId={slotId} modelId={modelId} />, {
    wrapper: PageLanguageProvider,
  });
  expect(container.textContent).toContain('The device is offline.');
  service.cause(A, 'condition', { online: 1 });
  await expect.poll(() => container.textContent).toContain('192.0.2.10');

  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => deviceManager.canLoad(A)).toBe(false);
  expect(container.textContent).toContain('192.0.2.10');
  expect(container.querySelector('[role=alert]')).toBeNull();
});

test('a camera card is asked again once the connection to the service is back', async () => {
  const { simulator, readSent } = await startLiveConsole();
  const { slotId, modelId } = readDeviceSubcardList(A)[0] ?? expect.unreachable();
  const { container } = render(<CameraCardPanel sn={A} slotId={slotId} modelId={modelId} />);
  await expect.poll(() => container.textContent).toContain('192.0.2.10');
  simulator.sockets.disconnectAll();
  await expect.poll(() => serviceConnectionAtom.get().state).toBe('lost');
  await expect.poll(() => readSent('GET node/ipc/card'), { timeout: 5000 }).toHaveLength(2);
});
