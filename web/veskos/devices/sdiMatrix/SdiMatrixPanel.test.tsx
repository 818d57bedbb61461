import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { untilLoaded } from '../../../../tests/support/livePage';
import { openProject } from '../../device/project/projectActions';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { SdiMatrixPanel } from './SdiMatrixPanel';

const ROOM = 'SIM30006M';

vi.mock('../attributes/AttributePanel', () => ({
  AttributePanel: ({ children }: { children: ReactNode }) => children,
}));

afterEach(cleanup);

test.each([
  ['another console has loaded a backup', { status: DeviceBusinessState.isApplyRestore }],
  ['its device is back', { online: 0 }],
] as const)('an open matrix is read again once %s', async (_, condition) => {
  const { service } = await startLiveConsole();
  await openProject('PRJ3');
  await untilLoaded();
  const { container } = render(<SdiMatrixPanel sn={ROOM} />);
  const hasOutputs = () => container.textContent?.includes('sdi-matrix-setting-source-title');
  await expect.poll(hasOutputs).toBe(true);
  service.cause(ROOM, 'condition', condition);
  await expect.poll(hasOutputs).toBe(false);
  service.cause(ROOM, 'condition', { status: DeviceBusinessState.businessFree, online: 1 });
  await expect.poll(hasOutputs).toBe(true);
});
