import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { OutputOptModePanel } from './OutputOptModePanel';

const BOX = 'SIM25116A';

afterEach(cleanup);

test('an optical output whose record leaves out the usual mode can still be given another', async () => {
  await startLiveConsole();
  deviceManager.changeDeviceSection(BOX, DeviceStoreKey.interfaceList, (list) =>
    list?.map(({ sendMode: _, ...record }) => record),
  );
  const { container } = render(<OutputOptModePanel sn={BOX} />);
  const pressed = container.querySelectorAll('[aria-pressed=true], [aria-checked=true], input:checked');
  expect(pressed).toHaveLength(4);
});
