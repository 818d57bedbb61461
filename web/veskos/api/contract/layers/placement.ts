import * as v from 'valibot';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { AttachScreenType, LayerAspectRatio, LayerScaleMode, LayerZOrderType } from '../../../foundation/enums/layer';
import type { LayerRecord } from '../../../foundation/types/layer';
import { type EndpointTable, ofDevice, ofService, ofServiceViaDevice, returns } from '../endpoint';
import { between, filledText, id, listOf, onOff, rectangle, rgb } from '../fields';
import { LAYER } from '../records/layerShapes';
import { KEY_TEXT, type Of, type Shape, shapeOf } from '../records/shape';
import { perLayer, sourceReference } from './layerFields';

export type CreatedLayer = LayerRecord & { components?: { componentId: number }[] };

const LAYERS_OF_SCREENS = shapeOf({
  list: [{ sn: KEY_TEXT, layerDetailInfo: { list: [LAYER as Shape<LayerRecord>] } }],
  /** The number of the request, by which an answer is known that a newer one has overtaken. */
  seq: 0,
});

export type LayersOfScreens = Of<typeof LAYERS_OF_SCREENS>;

const BOTH_FLIPS = 3;

const newLayer = v.object({
  layerIdObj: v.object({
    type: v.enum(LayerTypeBit),
    sceneType: v.enum(RegionFlag),
    attachScreenId: id,
    attachScreenType: v.optional(v.enum(AttachScreenType)),
  }),
  sn: v.optional(v.string()),
  namePrefix: v.optional(v.string()),
  general: v.optional(v.object({ name: v.optional(v.string()) })),
  source: v.object({ general: sourceReference, primary: v.optional(sourceReference) }),
  window: rectangle,
  locked: v.optional(onOff),
  keyPosition: v.nullish(v.array(id)),
});

/** The requests about which layers there are, where they lie and what they show. */
export const LAYER_PLACEMENT_ENDPOINTS = {
  'GET layers/list-detail': ofDevice({
    query: v.object({ type: v.optional(id), attachScreenId: v.optional(id), layerId: v.optional(id) }),
    reply: returns<{ list: LayerRecord[] }>({ list: [LAYER] }),
  }),
  /** Reads the layers of these screens. The body lists their guids. */
  'GET vexhub/layers/list-detail': ofService({
    body: v.array(v.string()),
    reply: returns<LayersOfScreens>(LAYERS_OF_SCREENS),
  }),

  /** Creates layers. A desk key sends one record instead of a list. */
  'PUT layers/create': ofDevice({
    timeoutMs: 6000,
    body: v.union([v.array(newLayer), newLayer]),
    reply: returns<CreatedLayer[]>([LAYER]),
  }),
  'PUT layers/copy': ofDevice({
    timeoutMs: 9000,
    body: perLayer({ flipType: between(0, BOTH_FLIPS), window: rectangle, namePrefix: v.optional(v.string()) }),
  }),
  'DELETE layers': ofDevice({ body: perLayer({ id: v.optional(id) }) }),
  'POST vexhub/layers/clear': ofServiceViaDevice({
    isInferred: true,
    body: listOf({ screenGuid: v.string(), sceneType: v.enum(RegionFlag) }),
  }),

  'PUT layers/window': ofDevice({ timeoutMs: 80_000, body: perLayer({ window: rectangle }) }),
  'PUT layers/zorder': ofDevice({
    timeoutMs: 80_000,
    body: perLayer({ zorder: v.object({ type: v.literal(1), para: v.enum(LayerZOrderType) }) }),
  }),
  'PUT layers/aspect-ratio': ofDevice({
    body: perLayer({
      aspectRatio: v.enum(LayerAspectRatio),
      locked: onOff,
      /** The window in physical units. It is sent while the screen is measured in these. */
      virtualWindow: v.optional(v.object({ enable: onOff, ...rectangle.entries })),
    }),
  }),
  'PUT layers/scale-mode': ofDevice({ body: perLayer({ mode: v.enum(LayerScaleMode) }) }),
  'PUT layers/source': ofDevice({
    timeoutMs: 14_000,
    body: perLayer({ source: v.object({ general: sourceReference, colorInfo: v.optional(rgb) }) }),
  }),

  /** Selects layers. An empty list clears the selection. */
  'PUT layers/select': ofDevice({ body: perLayer({ selected: onOff }) }),
  'PUT layers/lock': ofDevice({ body: perLayer({ isLock: onOff }) }),
  'PUT layers/switch': ofDevice({ body: perLayer({ enable: onOff }) }),
  'PUT vexhub/layers/switch': ofService({ body: listOf({ layerId: id, sn: filledText, enable: onOff }) }),
} satisfies EndpointTable;
