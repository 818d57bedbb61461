import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { SourceLinkMode } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { MvrCardSection } from './MvrCardSection';

const A = 'SIM30006A';
const MVR_SLOT = 10;

afterEach(cleanup);

test('a card shows its own timing, not that of a shared input which names the same slot of another device', async () => {
  await startLiveConsole();
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) => {
    const [input] = list ?? [];
    if (!input) return list;
    const presetThumbTiming = { ...input.presetThumbTiming, width: 3840, height: 2160 };
    const linkInfo = { ...input.linkInfo, isLink: SourceLinkMode.link };
    const shared = { ...input, interfaceId: 9001, slotId: MVR_SLOT, presetThumbTiming, linkInfo };
    return [shared, ...(list ?? [])];
  });
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  await expect.poll(() => container.textContent).toContain('1920 × 1080');
});
