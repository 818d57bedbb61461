import { describe, expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { ThreeDSourceFormat } from '../../foundation/enums/colour';
import { ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { getLcdLayerCreateWindow, getLedLayerCreateWindow } from './newLayerWindow';

const input = (width: number, height: number) => ({ sourceType: LayerSourceType.input, width, height });
const logo = (width: number, height: number) => ({ sourceType: LayerSourceType.Logo, width, height });

describe('a new layer on an LCD screen', () => {
  const screen = { mosaic: { window: rect(100, 0, 1920, 1080) } };
  const layerType = LayerTypeBit.normal;

  it.each([
    ['has half the default size without a signal', input(0, 0), 10.9, false, 'page', rect(110, 540, 960, 540)],
    ['is moved into the screen', input(3840, 2160), 1000, false, 'worker', rect(100, 0, 1920, 1080)],
    ['stays where it was dropped outside', input(3840, 2160), 2000, false, 'page', rect(2100, 600, 1920, 1080)],
    ['may roam on the page', input(3840, 2160), 1000, true, 'page', rect(1000, 600, 1920, 1080)],
    ['may roam in the worker', input(3840, 2160), 1000, true, 'worker', rect(1100, 600, 1920, 1080)],
    ['is never below the least size', logo(40, 30), 0, false, 'page', rect(100, 600, 64, 64)],
    ['keeps the size of a logo', logo(4000, 900), 0, false, 'page', rect(100, 600, 4000, 900)],
  ] as const)('%s', (_, source, x, isSupportRoam, thread, window) => {
    const placed = getLcdLayerCreateWindow({ x, y: 600 }, source, screen, { layerType, isSupportRoam, thread });
    expect(placed.window).toEqual(window);
  });

  it('shows one eye of a 3D source on a 3D screen only', () => {
    const threeDInfo = {
      presetSource: { sourceFormat: ThreeDSourceFormat.FromInput },
      actualSource: { sourceFormat: ThreeDSourceFormat.sideBySide },
    };
    const placement = { layerType, isSupportRoam: true, thread: 'page' } as const;
    const windowOn = (threeDEnable: OnOff) =>
      getLcdLayerCreateWindow({ x: 0, y: 0 }, { ...input(3840, 1080), threeDInfo }, screen, placement, { threeDEnable })
        .window;
    expect(windowOn(OnOff.on)).toEqual(rect(0, 0, 960, 540));
    expect(windowOn(OnOff.off)).toEqual(rect(0, 0, 1920, 540));
  });
});

it.each([
  [ScreenControlMode.VIDEO_CTRL, 'page', rect(5, 6, 50, 25)],
  [ScreenControlMode.VIDEO_CTRL, 'worker', rect(205, 46, 50, 25)],
  [ScreenControlMode.INDEPENDENT_CTRL, 'worker', rect(0, 0, 1300, 500)],
] as const)('a new layer on an LED screen in mode %i is placed by the %s', (screenMode, thread, window) => {
  const canvasInfoList = [200, 700].map((x) => ({
    canvasPosition: { x, y: 40 },
    canvasSize: { canvasWidth: 800, canvasHeight: 500 },
  }));
  const placed = getLedLayerCreateWindow({ x: 5.5, y: 6 }, input(101, 51), { screenMode, canvasInfoList }, { thread });
  expect(placed.window).toEqual(window);
});
