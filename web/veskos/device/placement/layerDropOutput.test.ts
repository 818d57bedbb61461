import { describe, expect, it, vi } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { getOutputVisibleRect } from '../geometry/outputGeometry';
import { getFreeResourceSlots } from '../resources/resourceSlots';
import { findKeyLayerPoint } from './keyLayerPoint';
import { advanceLayerCreateOffset, FIRST_LAYER_CREATE_OFFSET } from './layerCreateOffset';
import { findLayerDropOutput } from './layerDropOutput';

vi.mock('../../foundation/logging/logger');

describe('a layer that a key creates', () => {
  const { PVW, PGM } = RegionFlag;
  // Two outputs of device A stand side by side. Below the first one is an output of device B that has the same id and
  // slot.
  const outputs = [
    { sn: 'A', interfaceId: 1, slotId: 1, pos: { x: 0, y: 0 } },
    { sn: 'A', interfaceId: 2, slotId: 2, pos: { x: 1000, y: 0 } },
    { sn: 'B', interfaceId: 1, slotId: 1, pos: { x: 0, y: 1000 } },
  ].map((output) => ({ ...output, crop: rect(0, 0, 1000, 1000) }));

  const resourcesOf = (sn: string, freeSlots: number[]) => {
    const subcards = [1, 2].map((slotId) => ({
      slotId,
      totalCount: 4,
      usedCount: freeSlots.includes(slotId) ? 3 : 4,
      mainUsedCount: 0,
    }));
    return {
      sn,
      resourceList: [
        {
          resources: [
            { sceneType: PGM, subcards: [] },
            { sceneType: PVW, subcards },
          ],
        },
      ],
    };
  };

  function drop({ free = [1, 2], offset = 10, lastScene = PVW, layers = 1, width = 1920, hasSource = true }) {
    const { curOutput, mouse } = findLayerDropOutput({
      haveSubcardResource: getFreeResourceSlots([resourcesOf('A', free), resourcesOf('B', [1, 2])], PVW),
      curScreen: { mosaic: { outputs } },
      sceneType: PVW,
      zOutput: outputs.filter(({ sn }) => sn === 'A').map((output) => ({ ...output, ...getOutputVisibleRect(output) })),
      findSourceFn: () => (hasSource ? { width, height: 1080 } : undefined),
      createLayerOffsectByKey: { output: 1, offset, sceneType: lastScene },
      layerNumber: Array.from({ length: layers }),
    });
    return curOutput && [curOutput.interfaceId, mouse.x, mouse.y];
  }

  it.each([
    ['is staggered behind the last', {}, [1, 10, 10]],
    ['is so with a source of unknown size too', { width: 0 }, [1, 10, 10]],
    ['starts at the corner of an empty screen', { layers: 0 }, [1, 0, 0]],
    ['starts at the corner in another scene', { lastScene: PGM }, [1, 0, 0]],
    ['starts again when it would leave the output', { offset: 1000 }, [1, 0, 0]],
    ['starts again when it would reach a full card', { free: [1], offset: 50 }, [1, 0, 0]],
    ['skips a full card, though that slot is free on another device', { free: [2] }, [2, 1000, 0]],
    ['has no place when it reaches a full card from the corner', { free: [1], width: 3840 }, null],
    ['has no place without a source', { hasSource: false }, null],
  ])('%s', (_, situation, place) => {
    expect(drop(situation)).toEqual(place);
  });
});

it('a layer takes the room that it will have on a screen with a physical size', () => {
  const outputs = [1, 2].map((interfaceId) => ({
    sn: 'A',
    interfaceId,
    pos: { x: 1000 * (interfaceId - 1), y: 0 },
    crop: rect(0, 0, 1000, 1000),
  }));
  const findFull = (enable: OnOff) =>
    findKeyLayerPoint({
      source: { sn: 'A', sourceId: 1, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 },
      interfaces: [1, 2].map((slotId) => ({ interfaceId: slotId, interfaceIdObj: { slotId } }) as InterfaceRecord),
      screen: { mosaic: { outputs }, physicalSize: { enable, scale: { width: 0.5, height: 1 } } } as never,
      sceneType: RegionFlag.PVW,
      freeSlots: [{ sn: 'A', slotIds: [1] }],
      enabledLayers: [],
      last: FIRST_LAYER_CREATE_OFFSET,
    }).fullOutputIds;
  expect([findFull(OnOff.off), findFull(OnOff.on)]).toEqual([undefined, [2]]);
});

it('layers cascade down an output, and start again at its corner when they would leave it', () => {
  const output = { sn: 'A', interfaceId: 1, slotId: 1, ...rect(100, 0, 30, 30) };
  let last = FIRST_LAYER_CREATE_OFFSET;
  const starts: number[] = [];
  while (starts.length < 5) {
    const { mouse } = findLayerDropOutput({
      haveSubcardResource: [{ sn: 'A', slotIds: [1] }],
      curScreen: { mosaic: { outputs: [{ ...output, pos: output, crop: rect(0, 0, 30, 30) }] } },
      sceneType: RegionFlag.PVW,
      zOutput: [output],
      findSourceFn: () => ({}),
      createLayerOffsectByKey: last,
      layerNumber: starts,
    });
    last = advanceLayerCreateOffset(last, output, RegionFlag.PVW, mouse);
    starts.push(mouse.x);
  }
  expect(starts).toEqual([100, 110, 120, 100, 110]);
});
