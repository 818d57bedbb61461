/*
 * Describes the requests that change how layers look. Every body but that of 'PUT
 * layers/cutout/color' comes from `perLayer`, which is given the changed attributes. Attributes
 * built with `someOf` may be sent in part, but only at that level: a shadow may lack its `window`,
 * yet a window that is sent needs all four numbers. Masks and crops must be sent whole. For a
 * cutout, `v.intersect` demands a valid `enable` and `type`, while its other fields are only
 * typed.
 */
import * as v from 'valibot';
import { CutoutType, LayerBorderType } from '../../../foundation/enums/layer';
import { OnOff } from '../../../foundation/enums/screen';
import type { CutoutSettings, PickedPoint } from '../../../foundation/types/inputPicture';
import type { OsdComponent } from '../../../foundation/types/osd';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { between, id, onOff, ratio, recordOf, rgb } from '../fields';
import { PICKED_COLOUR } from '../records/commonShapes';
import { perLayer } from './layerFields';

/** A change of an OSD layer, or of one of its components. The fields of its own are about the whole layer. */
export type OsdChange = Partial<OsdComponent> & {
  /**
   * Shows or hides the layer as a whole, whichever component is named. At run time `recordOf`
   * checks only that the change is a record, so a wrong value here is caught by the types alone.
   */
  enable?: OnOff;
  /** The distance by which all components are moved. */
  offset?: { x: number; y: number };
  /** The components that replace all others. */
  components?: OsdComponent[];
};

/**
 * Any number, also a negative or fractional one: -12.5 passes and NaN fails. The `amount` of the
 * timing requests differs, as it starts at 0.
 */
const amount = v.number();
/**
 * Serves both for the cursor that picks a colour and for the ends of a curve. Both coordinates are
 * needed.
 */
const point = v.object({ x: amount, y: amount });
/**
 * The window has no bounds, so an `x` of -10 or a `width` of 120 passes. Crops and masks use
 * another scale, `ratio`, where 25,000 of 100,000 is a quarter.
 */
const percentWindow = v.object({ x: amount, y: amount, width: amount, height: amount });
/**
 * Both ends are needed, so a curve cannot be changed by one end alone. 'PUT layers/reset-cut'
 * demands it together with `relative`, while 'PUT layers/cut-fill-switch' lets both be left out.
 */
const curve = v.object({ start: point, end: point });
/**
 * Takes the fields of `rgb` through `.entries`, because a schema cannot itself be spread into an
 * object. Each field is optional, so {R: 10} changes one channel, and {} passes too. Contrast and
 * brightness use this, whereas saturation and hue are single numbers.
 */
const channels = v.partial(v.object({ ...rgb.entries, coefficient: amount }));

/** Makes the schema for an attribute's record. Any field may be left out, and then keeps its value. */
const someOf = <const Entries extends v.ObjectEntries>(entries: Entries) => v.partial(v.object(entries));

/** The requests that change how a layer looks. */
export const LAYER_ATTRIBUTE_ENDPOINTS = {
  'PUT layers/general': ofDevice({
    timeoutMs: 80_000,
    isInferred: true,
    body: perLayer({ general: v.object({ name: v.string() }) }),
  }),
  'PUT layers/serial': ofDevice({ body: perLayer({ serial: v.pipe(id, v.minValue(1)) }) }),
  'PUT layers/opacity': ofDevice({ timeoutMs: 6000, body: perLayer({ opacity: between(0, 100) }) }),
  'PUT layers/flip': ofDevice({ isInferred: true, body: perLayer({ flipType: id }) }),
  'PUT layers/inverse': ofDevice({ isInferred: true, body: perLayer({ isInverse: onOff }) }),
  'PUT layers/monochrome': ofDevice({ isInferred: true, body: perLayer({ isMonochrome: onOff }) }),
  'POST layers/threed-enable': ofDevice({ body: perLayer({ threeD: v.object({ enable: onOff }) }) }),
  'PUT layers/umd': ofDevice({
    isInferred: true,
    body: perLayer({ umd: someOf({ enable: onOff, text: v.string() }) }),
  }),
  'PUT layers/image-quality': ofDevice({
    body: perLayer({
      imageQuality: someOf({ contrast: channels, brightness: channels, saturation: amount, hue: amount }),
    }),
  }),
  'PUT layers/border': ofDevice({
    timeoutMs: 80_000,
    body: perLayer({
      border: someOf({
        enable: onOff,
        type: v.enum(LayerBorderType),
        color: rgb,
        size: someOf({ hWidth: id, vWidth: id }),
      }),
    }),
  }),
  'PUT layers/shadow': ofDevice({
    timeoutMs: 6000,
    body: perLayer({
      shadow: someOf({
        general: someOf({ enable: onOff, feather: amount }),
        window: percentWindow,
        color: someOf({ ...rgb.entries, opacity: amount }),
      }),
    }),
  }),
  'PUT layers/mask': ofDevice({
    body: perLayer({
      mask: v.object({
        enable: onOff,
        top: id,
        buttom: id,
        left: id,
        right: id,
        topRatio: ratio,
        buttomRatio: ratio,
        leftRatio: ratio,
        rightRatio: ratio,
      }),
    }),
  }),
  'PUT layers/crop': ofDevice({
    body: perLayer({
      crop: v.object({ enable: onOff, xRatio: ratio, yRatio: ratio, widthRatio: ratio, heightRatio: ratio }),
    }),
  }),
  'PUT layers/key-frame': ofDevice({
    body: perLayer({ keyFrame: someOf({ enable: onOff, speedType: id, startTime: amount, animationTime: amount }) }),
  }),
  'PUT layers/key-frame/play': ofDevice({ timeoutMs: 15_000, isInferred: true, body: perLayer({}) }),

  'PUT layers/cutout': ofDevice({
    body: perLayer({
      cutout: v.intersect([
        recordOf<Partial<CutoutSettings>>(),
        v.object({ enable: v.enum(OnOff), type: v.enum(CutoutType) }),
      ]),
    }),
  }),
  'PUT layers/cutout/color': ofDevice({
    body: v.object({
      layerId: id,
      cursor: v.object({ pos: point, enable: v.optional(onOff) }),
      type: v.optional(v.enum(CutoutType)),
    }),
    reply: returns<{ cursor: Pick<PickedPoint, 'color'> }>(PICKED_COLOUR),
  }),

  /**
   * Switches the pair of a fill layer and a cut layer on or off. The body names the fill layer, and the device makes
   * the cut layer.
   */
  'PUT layers/cut-fill-switch': ofDevice({
    timeoutMs: 10_000,
    isInferred: true,
    body: perLayer({
      cutFill: v.object({ enable: onOff, relative: v.optional(percentWindow), curve: v.optional(curve) }),
    }),
  }),
  'PUT layers/relative': ofDevice({ body: perLayer({ relative: percentWindow }) }),
  'PUT layers/curve': ofDevice({ isInferred: true, body: perLayer({ curve }) }),
  'PUT layers/reset-cut': ofDevice({ body: perLayer({ relative: percentWindow, curve }) }),

  'PUT layers/osd/component': ofDevice({
    isInferred: true,
    body: perLayer({ componentId: v.optional(id), changedValue: recordOf<OsdChange>() }),
  }),
} satisfies EndpointTable;
