import { useRef, useState } from 'react';
import { type KnobRow, useOnKnobBoard } from '../../../kit/form/knobBoard';
import type { RelatedRule } from '../../../kit/form/section';
import { useSteady } from '../../../kit/form/useSteady';
import {
  type FormLayer,
  type getLayerPositionFields,
  type PositionField,
  toShownWindow,
} from '../../device/geometry/positionFields';
import { LayerValueGetterKey } from '../../foundation/enums/desk';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { nameLayer } from '../../layers/actions/layerRefs';
import type { PositionData } from '../../sync/knobs/relatedAttributes';

/** The rules by which a new value of one field limits the others. */
const RULES: Readonly<Record<PositionField, LayerValueGetterKey>> = {
  x: LayerValueGetterKey.getLayerPositionWidth,
  y: LayerValueGetterKey.getLayerPositionHeight,
  width: LayerValueGetterKey.getLayerPositionX,
  height: LayerValueGetterKey.getLayerPositionY,
};
const FIELDS = Object.keys(RULES) as PositionField[];

/** Gives a layer its new value, by the layer's name. In x and y the layers move together, so they share one value. */
export type FindValue = (layer: Pick<FormLayer, 'sn' | 'layerId'>) => number;

interface PositionKnobsOptions {
  layers: readonly FormLayer[];
  fields: ReturnType<typeof getLayerPositionFields>;
  screen: ScreenRecord;
  /** Whether the place or the size is fixed by the kind of a layer, such as a background. Then no knob is bound to it. */
  isFixed: Readonly<Record<'place' | 'size', boolean>>;
  turn(field: PositionField, findValue: FindValue): boolean;
}

/**
 * Puts the place and the size of layers on the desk's knobs. `turn` is called for each movement, and gives false when
 * nothing can be moved.
 */
export function usePositionKnobs({ layers, fields, screen, isFixed, turn }: PositionKnobsOptions): void {
  const latest = useRef(turn);
  latest.current = turn;
  const [actions] = useState(
    () =>
      new Map(
        FIELDS.map((field): [PositionField, KnobRow['actions']] => [
          field,
          {
            turn: (shownOf) => latest.current(field, (layer) => Number(shownOf(nameLayer(layer)))),
            // Letting go of a knob does nothing: the steps end by themselves, after a rest.
            release: () => undefined,
          },
        ]),
      ),
  );
  const rows = FIELDS.flatMap((field): KnobRow[] => {
    const own = actions.get(field);
    if (!own) return [];
    const { value, min, max } = fields[field];
    const isSize = field === 'width' || field === 'height';
    const state: KnobRow['state'] = {
      kind: 'number',
      unique: field,
      id: layers.map(nameLayer),
      value,
      min,
      max,
      step: 1,
      isBindable: !(isSize ? isFixed.size : isFixed.place),
      // Several layers have a value each. That of a single layer comes from the rules, which know how much room its
      // locked shape has.
      ...(isSize &&
        layers.length > 1 && {
          children: layers.map((layer) => ({
            id: nameLayer(layer),
            value: toShownWindow(layer.window, screen)[field],
          })),
        }),
      relatedBiz: relate(field, layers, screen),
    };
    return [{ state, actions: own }];
  });
  useOnKnobBoard(useSteady(rows));
}

/**
 * Gives the rule for a field, as far as there is one. The rules count in pixels, and know a single layer only. In all
 * other cases the fields' own limits follow a moment later.
 */
function relate(field: PositionField, layers: readonly FormLayer[], screen: ScreenRecord): RelatedRule | undefined {
  const [layer, ...others] = layers;
  if (!layer || others.length > 0 || screen.physicalSize?.enable) return undefined;
  const { width: screenW, height: screenH } = screen.mosaic.window;
  const data: PositionData = {
    positionData: { screenW, screenH },
    isAuxLayer: !layer.mayLeaveScreen,
    isLocked: layer.lockedRatio !== undefined,
    aspectNumber: layer.lockedRatio,
  };
  return { callback: RULES[field], data };
}
