import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { untilLoaded } from '../../../../tests/support/livePage';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { openProject } from '../../device/project/projectActions';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { SdiMatrixSourceType } from '../../foundation/enums/interface';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { SdiMatrixPanel } from './SdiMatrixPanel';
import { sdiMatrixAtom } from './sdiMatrixStore';

const ROOM = 'SIM30006M';

vi.mock('../attributes/AttributePanel', () => ({
  AttributePanel: ({ children }: { children: ReactNode }) => children,
}));

afterEach(cleanup);

async function openMatrix() {
  const page = await startLiveConsole();
  await openProject('PRJ3');
  await untilLoaded();
  await showPageLanguage(LocaleId.enUS);
  const { container } = render(<SdiMatrixPanel sn={ROOM} />, { wrapper: PageLanguageProvider });
  const hasOutputs = () => container.querySelector('[data-output]') !== null;
  await expect.poll(hasOutputs).toBe(true);
  return { ...page, container, hasOutputs };
}

test.each([
  ['another console has loaded a backup', { status: DeviceBusinessState.isApplyRestore }],
  ['its device is back', { online: 0 }],
] as const)('an open matrix is read again once %s', async (_, condition) => {
  const { service, readSent } = await openMatrix();
  const countReadings = () => readSent('GET interface/output-display').length;
  const [{ interfaceId } = expect.unreachable()] = sdiMatrixAtom.get()?.list ?? [];
  service.cause(ROOM, 'condition', condition);
  await expect.poll(() => deviceManager.canLoad(ROOM)).toBe(false);
  const before = countReadings();
  const shown = { sourceType: SdiMatrixSourceType.Pgm, sourceId: 77 };
  service.happen(({ getDevice }) => Object.assign(getDevice(ROOM).sdiMatrix, { [interfaceId]: shown }));
  service.cause(ROOM, 'condition', { status: DeviceBusinessState.businessFree, online: 1 });
  await expect.poll(() => sdiMatrixAtom.get()?.list).toContainEqual({ interfaceId, ...shown });
  expect(countReadings()).toBe(before + 1);
});

test('an open matrix is read again once the connection to the service is back', async () => {
  const { service, simulator } = await openMatrix();
  const [{ interfaceId } = expect.unreachable()] = sdiMatrixAtom.get()?.list ?? [];
  simulator.sockets.disconnectAll();
  await expect.poll(() => serviceConnectionAtom.get().state).toBe('lost');
  const shown = { sourceType: SdiMatrixSourceType.Pgm, sourceId: 77 };
  service.happen(({ getDevice }) => Object.assign(getDevice(ROOM).sdiMatrix, { [interfaceId]: shown }));
  await expect.poll(() => sdiMatrixAtom.get()?.list, { timeout: 5000 }).toContainEqual({ interfaceId, ...shown });
});

test('an open matrix stays in view while its device is away, and one that was not read yet says so', async () => {
  const { service, container, hasOutputs } = await openMatrix();
  service.cause(ROOM, 'condition', { online: 0 });
  await expect.poll(() => deviceManager.canLoad(ROOM)).toBe(false);
  expect([hasOutputs(), container.querySelector('[role=alert]')]).toEqual([true, null]);
  act(() => sdiMatrixAtom.set(undefined));
  expect(container.textContent).toContain('The device is offline.');
});
