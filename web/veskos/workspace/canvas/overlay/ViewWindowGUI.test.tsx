// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { pressPgmEdit } from '../../../scenes/switching/pgmEdit';
import type { ViewWindow } from '../scene/canvasScene';
import type { CanvasView } from '../view/CanvasView';
import { ViewWindowGUI } from './ViewWindowGUI';

vi.mock('../../../scenes/switching/pgmEdit');

test('a double click on PGM EDIT is one press, and a hand that goes on clicking means it', () => {
  onTestFinished(cleanup);
  const window = {
    guid: 'main',
    name: 'Main',
    sceneType: RegionFlag.PGM,
    bounds: { x: 0, y: 0, width: 1920, height: 1080 },
    options: { showPGMEdit: true },
    resources: [],
    outputs: [],
    busyTips: [],
    offlineDevices: [],
    unknownDevices: [],
  } as unknown as ViewWindow;
  const rect = { x: 0, y: 0, width: 100, height: 100 };
  render(<ViewWindowGUI window={window} rect={rect} view={{} as CanvasView} isFullscreen />);
  const press = (detail: number) => fireEvent.click(screen.getByRole('switch'), { detail });
  press(1);
  press(2);
  expect(pressPgmEdit).toHaveBeenCalledTimes(1);
  press(3);
  expect(pressPgmEdit).toHaveBeenCalledTimes(2);
});
