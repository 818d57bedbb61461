import { sortRectsInRows } from '../../../common/geometry/rectangles';
import type { Point } from '../../../common/geometry/shapes';
import type { RegionFlag } from '../../foundation/enums/deviceData';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getCanvasRect, getOutputVisibleRect } from '../geometry/outputGeometry';
import { inScreenPixels } from '../geometry/sourceLayerSize';
import { type FreeResourceSlots, hasFreeSlot } from '../resources/resourceSlots';
import { withOutputsOf } from '../screenRules/screenOutputs';
import type { SourceItem } from '../sources/sourceItems';
import { advanceLayerCreateOffset, getLayerCreatePoint, type LayerCreateOffset } from './layerCreateOffset';
import { type DropCandidateOutput, findLayerDropOutput } from './layerDropOutput';

interface KeyLayerWish {
  source: SourceItem;
  /** The interfaces of the source's device. */
  interfaces: readonly InterfaceRecord[];
  screen: ScreenRecord;
  sceneType: RegionFlag;
  freeSlots: readonly FreeResourceSlots[];
  enabledLayers: readonly unknown[];
  last: LayerCreateOffset;
}

interface KeyLayerPlace {
  point: Point;
  /** The place of this layer, to be remembered for the next one. */
  next: LayerCreateOffset;
  /** The outputs whose cards are full, if these leave no place anywhere. */
  fullOutputIds?: number[];
}

/**
 * Finds the place for a new layer that the operator makes with a key, without pointing anywhere. When no card has room,
 * the place is on the first output, and the check of resources that follows refuses the layer.
 */
export function findKeyLayerPoint(wish: KeyLayerWish): KeyLayerPlace {
  const { source, screen, sceneType, enabledLayers, last } = wish;
  const zOutput = sortRectsInRows(listCandidates(wish));
  const { curOutput, mouse } = findLayerDropOutput({
    haveSubcardResource: wish.freeSlots,
    curScreen: screen,
    sceneType,
    zOutput,
    findSourceFn: () => inScreenPixels(source, screen),
    createLayerOffsectByKey: last,
    layerNumber: enabledLayers,
  });
  const output = curOutput ?? zOutput[0] ?? { ...screen.mosaic.window, interfaceId: 0 };
  const point = curOutput ? mouse : getLayerCreatePoint(last, output, sceneType, enabledLayers);
  const next = advanceLayerCreateOffset(last, output, sceneType, point);
  if (curOutput) return { point, next };
  // The canvas of a wall lies in no slot. Only the check of resources can tell whether it has room.
  const full = zOutput.filter((candidate) => candidate.slotId !== undefined && !hasFreeSlot(candidate, wish.freeSlots));
  return { point, next, fullOutputIds: full.length > 0 ? full.map(({ interfaceId }) => interfaceId) : undefined };
}

function listCandidates({ source: { sn }, interfaces, screen }: KeyLayerWish): DropCandidateOutput[] {
  const own = withOutputsOf(sn, screen);
  const canvases = (own.canvasInfoList ?? []).map((canvas) => ({
    ...getCanvasRect(canvas),
    interfaceId: canvas.canvasID,
    slotId: undefined,
    sn,
  }));
  const outputs = own.mosaic.outputs.map((output) => ({
    ...getOutputVisibleRect(output),
    interfaceId: output.interfaceId,
    slotId: interfaces.find(({ interfaceId }) => interfaceId === output.interfaceId)?.interfaceIdObj.slotId,
    sn,
  }));
  return canvases.length > 0 ? canvases : outputs;
}
