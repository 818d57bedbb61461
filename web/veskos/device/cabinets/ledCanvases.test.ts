import { expect, it } from 'vitest';
import { screenCanvasInfo, topologySize } from './ledCanvases';

it('measures the cabinets on the chosen canvases of a screen', () => {
  const canvas = (canvasID: number, x: number) => ({
    canvasID,
    topologyList: [{ cabinetID: x, cabinetPosition: { x, y: 50 }, cabinetSize: { width: 100, height: 200 } }],
  });
  const shares = [
    { sn: 'A', guid: 'wall', canvasInfoList: [canvas(1, 100), canvas(2, 300)] },
    { sn: 'A', guid: 'side', canvasInfoList: [canvas(2, 900)] },
    { sn: 'gone', guid: 'wall', canvasInfoList: [canvas(2, 900)] },
  ];
  const wall = { guid: 'wall', snList: ['A'] };
  expect(topologySize(screenCanvasInfo(shares, new Map(), wall))).toEqual({ width: 300, height: 200 });
  const besideOthers = { ...canvas(2, 0), canvasPosition: { x: 1920, y: 0 } };
  expect(topologySize([{ canvasInfoList: [canvas(1, 0), besideOthers] }])).toEqual({ width: 2020, height: 200 });
  expect(screenCanvasInfo(shares, new Map([['A', [7, 2]]]), wall)).toEqual([
    { sn: 'A', canvasInfoList: [{ canvasID: 7, topologyList: [] }, canvas(2, 300)] },
  ]);
});
