import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { untilLoaded } from '../../../../tests/support/livePage';
import { openProject } from '../../device/project/projectActions';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { SdiMatrixPanel } from './SdiMatrixPanel';

const ROOM = 'SIM30006M';

vi.mock('../attributes/AttributePanel', () => ({
  AttributePanel: ({ children }: { children: ReactNode }) => children,
}));

afterEach(cleanup);

test('an open matrix is read again once another console has loaded a backup', async () => {
  const { service } = await startLiveConsole();
  await openProject('PRJ3');
  await untilLoaded();
  const { container } = render(<SdiMatrixPanel sn={ROOM} />);
  const hasOutputs = () => container.textContent?.includes('sdi-matrix-setting-source-title');
  await expect.poll(hasOutputs).toBe(true);
  service.cause(ROOM, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => readDeviceBaseInfo(ROOM)?.status).toBe(DeviceBusinessState.isApplyRestore);
  service.cause(ROOM, 'condition', { status: DeviceBusinessState.businessFree });
  await expect.poll(() => readDeviceBaseInfo(ROOM)?.status).toBe(DeviceBusinessState.businessFree);
  await expect.poll(hasOutputs).toBe(true);
});
