import * as v from 'valibot';
import { isRecord } from '../../../../common/isRecord';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { LayerAspectRatio } from '../../../foundation/enums/layer';
import type { AssessCheckResult } from '../../../foundation/enums/source';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf, onOff, rectangle } from '../fields';
import { SOURCE_ENDPOINTS } from '../interfaces/sources';
import { LAYER_ATTRIBUTE_ENDPOINTS } from '../layers/attributes';
import { perLayer, sourceReference } from '../layers/layerFields';
import { LAYER_PLACEMENT_ENDPOINTS } from '../layers/placement';
import { CARD_ENDPOINTS } from '../nodes/cards';
import { choiceOf, ID, optional, type Shape, shapeOf } from '../records/shape';
import { SCREEN_MOSAIC_ENDPOINTS } from '../screens/mosaic';
import { thumbTiming } from '../screens/output';

/** A device's answer for one layer: whether it has the resources for the change. */
export interface LayerVerdict {
  /** The id of the layer. A layer that is not made yet has none. */
  layerId?: number;
  state: AssessCheckResult;
  /** The outputs that lack resources. */
  interfaces: { interfaceId: number }[];
}

/**
 * The answer to an assessment. Some devices gather their verdicts in groups. An empty list means that the change fits.
 */
export type Assessment = (LayerVerdict | VerdictGroup)[];

type VerdictGroup = Pick<LayerVerdict, 'interfaces'> & { layerResourceItem: Pick<LayerVerdict, 'state'>[] };

const LACKING = { interfaces: [{ interfaceId: ID }] } as const;
const VERDICT: Shape<LayerVerdict> = shapeOf({ ...LACKING, layerId: optional(0), state: 0 });
const VERDICT_GROUP: Shape<VerdictGroup> = shapeOf({ ...LACKING, layerResourceItem: [{ state: 0 }] });

const reply = returns<Assessment>([
  choiceOf<LayerVerdict | VerdictGroup>((one) => (isRecord(one) && one.layerResourceItem ? VERDICT_GROUP : VERDICT)),
]);
const states = returns<Pick<LayerVerdict, 'state'>[]>([{ state: 0 }]);

/** Makes the entry for the assessment of a change, which has the same body as the change itself. */
const assessing = <Body extends v.GenericSchema>({ body }: { body: Body }) => ({ body, reply });

/**
 * The assessments. Each asks whether a device has the resources for a change, before the change itself is sent. None of
 * them changes anything.
 */
export const ASSESSMENT_ENDPOINTS = {
  'PUT system/auxiliary/assess/layers-create': ofDevice({
    body: listOf({
      sn: v.optional(v.string()),
      layerIdObj: v.object({
        screenGuid: filledText,
        sceneType: v.enum(RegionFlag),
        type: v.optional(v.enum(LayerTypeBit)),
      }),
      source: v.object({ general: sourceReference }),
      window: rectangle,
    }),
    reply,
    isInferred: 'path',
  }),
  'PUT system/auxiliary/assess/layers-copy': ofDevice(assessing(LAYER_PLACEMENT_ENDPOINTS['PUT layers/copy'])),
  'PUT system/auxiliary/assess/layers-window': ofDevice(assessing(LAYER_PLACEMENT_ENDPOINTS['PUT layers/window'])),
  'PUT system/auxiliary/assess/layers-source': ofDevice(assessing(LAYER_PLACEMENT_ENDPOINTS['PUT layers/source'])),
  'PUT system/auxiliary/assess/layers-scale-mode': ofDevice({
    ...assessing(LAYER_PLACEMENT_ENDPOINTS['PUT layers/scale-mode']),
    isInferred: 'path',
  }),
  'PUT system/auxiliary/assess/layers-crop': ofDevice({
    ...assessing(LAYER_ATTRIBUTE_ENDPOINTS['PUT layers/crop']),
    isInferred: 'path',
  }),
  'PUT system/auxiliary/assess/layers-cutout': ofDevice({
    ...assessing(LAYER_ATTRIBUTE_ENDPOINTS['PUT layers/cutout']),
    isInferred: 'path',
  }),
  'PUT system/auxiliary/assess/layers-cutfill': ofDevice({
    ...assessing(LAYER_ATTRIBUTE_ENDPOINTS['PUT layers/cut-fill-switch']),
    timeoutMs: 10_000,
  }),
  /** This question may leave the lock out, unlike the change itself. */
  'PUT system/auxiliary/assess/layers-aspect-ratio': ofDevice({
    body: perLayer({ aspectRatio: v.enum(LayerAspectRatio), locked: v.optional(onOff) }),
    reply: returns<Pick<LayerVerdict, 'layerId' | 'state'>[]>([{ layerId: optional(0), state: 0 }]),
  }),

  'PUT system/auxiliary/assess/switch-capacity': ofDevice({ body: v.object({ capacity: id }) }),
  'PUT system/auxiliary/assess/mosaic-source': ofDevice({
    body: SOURCE_ENDPOINTS['PUT interface/mosaic-source'].body,
    reply: states,
    isInferred: true,
  }),
  'PUT system/auxiliary/assess/subcard-mode': ofDevice({
    body: CARD_ENDPOINTS['PUT node/subcard/mode'].body,
    reply: states,
    isInferred: true,
  }),

  'POST vexhub/system/auxiliary/assess/screen-thumb-timing': ofServiceViaDevice({
    body: listOf({ guid: filledText, thumbTiming }),
    reply,
  }),
  'POST vexhub/system/auxiliary/assess/screen-edge': ofServiceViaDevice(
    assessing(SCREEN_MOSAIC_ENDPOINTS['POST vexhub/screen/edge']),
  ),
  'POST vexhub/system/auxiliary/assess/screen-crop-mosaic': ofServiceViaDevice({
    ...assessing(SCREEN_MOSAIC_ENDPOINTS['PUT vexhub/screen/mosaic']),
    timeoutMs: 10_000,
    isInferred: true,
  }),
} satisfies EndpointTable;
