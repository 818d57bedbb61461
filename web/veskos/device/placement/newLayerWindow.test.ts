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
    ['has half the default size without a signal', input(0, 0), 110.9, false, rect(110, 540, 960, 540)],
    ['is moved into the screen', input(3840, 2160), 1100, false, rect(100, 0, 1920, 1080)],
    ['stays where it was dropped outside', input(3840, 2160), 2100, false, rect(2100, 600, 1920, 1080)],
    ['may roam', input(3840, 2160), 1000, true, rect(1000, 600, 1920, 1080)],
    ['is never below the least size', logo(40, 30), 100, false, rect(100, 600, 64, 64)],
    ['keeps the size of a logo', logo(4000, 900), 100, false, rect(100, 600, 4000, 900)],
  ] as const)('%s', (_, source, x, isSupportRoam, window) => {
    const placed = getLcdLayerCreateWindow({ x, y: 600 }, source, screen, { layerType, isSupportRoam });
    expect(placed.window).toEqual(window);
  });

  it('shows one eye of a 3D source on a 3D screen only', () => {
    const threeDInfo = {
      presetSource: { sourceFormat: ThreeDSourceFormat.FromInput },
      actualSource: { sourceFormat: ThreeDSourceFormat.sideBySide },
    };
    const placement = { layerType, isSupportRoam: true } as const;
    const windowOn = (threeDEnable: OnOff) =>
      getLcdLayerCreateWindow({ x: 0, y: 0 }, { ...input(3840, 1080), threeDInfo }, screen, placement, { threeDEnable })
        .window;
    expect(windowOn(OnOff.on)).toEqual(rect(0, 0, 960, 540));
    expect(windowOn(OnOff.off)).toEqual(rect(0, 0, 1920, 540));
  });
});

it.each([
  [ScreenControlMode.VIDEO_CTRL, rect(5, 6, 50, 25)],
  [ScreenControlMode.INDEPENDENT_CTRL, rect(0, 0, 1300, 500)],
] as const)('a new layer on an LED screen in mode %i is placed', (screenMode, window) => {
  const canvasInfoList = [200, 700].map((x) => ({
    canvasPosition: { x, y: 40 },
    canvasSize: { canvasWidth: 800, canvasHeight: 500 },
  }));
  const placed = getLedLayerCreateWindow({ x: 5.5, y: 6 }, input(101, 51), { screenMode, canvasInfoList });
  expect(placed.window).toEqual(window);
});
