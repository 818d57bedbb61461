import type { Rectangle } from '../../../../common/geometry/shapes';
import { LayerSourceType } from '../../../foundation/enums/source';
import type { AssessableOutput } from '../caches/screenCache';
import {
  type AssessableLayer,
  getLayerNumericId,
  getLayerSourceType,
  getLayerZorder,
  isOnValue,
  toNumber,
} from '../layerReading';
import {
  findLayerScreen,
  indexScreensByKey,
  type KeyframeAssessRequest,
  type KeyframeCandidate,
  type ScreensByKey,
} from './keyframeCandidates';

type KeyframeSide = 'pvw' | 'pgm';

/** The distance between the ids of layers. It leaves room for the ids of a layer's copies, one for each output. */
const COPIES_PER_LAYER = 1000;

export const getOutputInterfaceId = ({ interfaceId, outputId, OutputId, interfaceIdObj }: AssessableOutput) =>
  toNumber(interfaceId ?? outputId ?? OutputId ?? interfaceIdObj?.connectorId ?? interfaceIdObj?.subId);

/** Gives a key that is equal for outputs of one card, because a layer takes the resources of a card only once. */
export function getOutputKey(output: AssessableOutput, position: number): string {
  const { slotId, SlotId, interfaceIdObj } = output;
  const slot = toNumber(slotId ?? SlotId ?? interfaceIdObj?.slotId ?? interfaceIdObj?.SlotId);
  if (slot !== undefined) return `slot-${slot}`;
  const interfaceId = getOutputInterfaceId(output);
  return interfaceId === undefined ? `output-${position}` : `interface-${interfaceId}`;
}

export function getOutputWindow(output: AssessableOutput & Partial<Rectangle>, fallback: Partial<Rectangle> = {}) {
  const place: Partial<Rectangle> = output.pos ?? output;
  const { crop } = output;
  const at = (name: keyof Rectangle) => toNumber(place[name]) ?? toNumber(fallback[name]) ?? 0;
  if (!crop || !isOnValue(crop.enable)) return { x: at('x'), y: at('y'), width: at('width'), height: at('height') };
  return {
    x: at('x') + (toNumber(crop.x) ?? 0),
    y: at('y') + (toNumber(crop.y) ?? 0),
    width: toNumber(crop.width) ?? 0,
    height: toNumber(crop.height) ?? 0,
  };
}

/**
 * A layer that shows a programme takes resources on every card that the programme is on: it becomes one copy for each.
 */
export function expandPgmSourceLayer(layer: AssessableLayer, screens: ScreensByKey): AssessableLayer[] {
  const outputs = findLayerScreen(layer, screens)?.mosaic?.outputs ?? [];
  if (getLayerSourceType(layer) !== LayerSourceType.PGM || outputs.length === 0) return [layer];
  const keys = outputs.map(getOutputKey);
  return outputs.flatMap((output, position) => {
    if (keys.indexOf(keys[position] ?? '') !== position) return [];
    const layerId = (getLayerNumericId(layer) ?? 0) * COPIES_PER_LAYER + position + 1;
    return [{ ...layer, layerId, window: getOutputWindow(output, layer.window) }];
  });
}

/** Gives a travelling layer the size of its screen, since it may cross all of it. */
function fitLayerToScreen(layer: AssessableLayer, screens: ScreensByKey): AssessableLayer {
  const window = findLayerScreen(layer, screens)?.mosaic?.window;
  return { ...layer, window: window ? { ...window } : layer.window };
}

const expandCandidateLayers = (layers: readonly AssessableLayer[], screens: ScreensByKey) =>
  layers.flatMap((layer) =>
    getLayerSourceType(layer) === LayerSourceType.PGM
      ? expandPgmSourceLayer(layer, screens)
      : [fitLayerToScreen(layer, screens)],
  );

const getCandidateSideLayers = (candidate: KeyframeCandidate, side: KeyframeSide) =>
  side === 'pvw' ? candidate.pairLayers : candidate.pgmPairLayers;

/**
 * Gives the layers of one side as they are during the switch: the active candidates travel, and those that were given
 * up are absent.
 */
export function buildKeyframeSideLayers(
  request: KeyframeAssessRequest,
  active: readonly KeyframeCandidate[],
  all: readonly KeyframeCandidate[],
  side: KeyframeSide,
) {
  const screens = indexScreensByKey(request.screenList);
  const moving = new Set(all.flatMap((candidate) => getCandidateSideLayers(candidate, side).map(getLayerNumericId)));
  const base = (side === 'pvw' ? request.pvwLayers : request.pgmLayers).filter((layer) => {
    const id = getLayerNumericId(layer);
    return id === undefined || !moving.has(id);
  });
  const candidateLayerIdsByKey = new Map<string, Set<number>>();
  const produced = active.flatMap((candidate) => {
    const layers = expandCandidateLayers(getCandidateSideLayers(candidate, side), screens);
    candidateLayerIdsByKey.set(candidate.key, new Set(layers.flatMap((layer) => getLayerNumericId(layer) ?? [])));
    return layers;
  });
  produced.sort((a, b) => getLayerZorder(b) - getLayerZorder(a));
  return { layers: [...base.map((layer) => ({ ...layer })), ...produced], candidateLayerIdsByKey };
}
