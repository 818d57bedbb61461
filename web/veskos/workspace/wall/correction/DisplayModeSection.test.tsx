import '../../../../../tests/support/drawnInProcess';
import { cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveReports } from '../../../../../tests/support/liveReports';
import { DisplayModeKind } from '../../../foundation/enums/cabinets';
import { DisplayModeSection } from './DisplayModeSection';

const BOX = 'SIM25116A';

afterEach(cleanup);

test('a wall loses the colour of a correction when the page closes', async () => {
  const { device } = await startLiveReports();
  const guid = `${BOX}-1`;
  const canvas = {
    x: 0,
    y: 0,
    width: 9,
    height: 9,
    key: '',
    sn: BOX,
    guid,
    canvasID: 1,
    canvasIndex: 0,
    slotID: 0,
    isOnline: true,
  };
  render(<DisplayModeSection guid={guid} canvases={[canvas]} />);
  const readMode = () => device(BOX).correction[1]?.displayMode;
  fireEvent.click(screen.getAllByRole('tab')[1] ?? expect.unreachable());
  await expect.poll(readMode).toBe(DisplayModeKind.color);
  fireEvent(window, createEvent('pagehide', window));
  await expect.poll(readMode).toBe(DisplayModeKind.normal);
});
