/*
 * Runs `relateAttributes` on one moved field at a time and compares the whole list of changes that
 * comes back. Each row holds the field, its new value, the rule, the data of that rule and the
 * expected changes. The body builds a map from four default places and the moved field, then hands
 * the same field over with its rule attached.
 */
import { expect, test } from 'vitest';
import { LayerValueGetterKey as Rule } from '../../foundation/enums/desk';
import { relateAttributes } from './relatedAttributes';

const toAttribute = ([unique, value]: [string, number]) => {
  // The range is wide, so that the locked row keeps its fitted 1820 by 910.
  const limits = { id: [], min: 64, max: 131_070, step: 1 };
  return [unique, { ...limits, unique, value }] as const;
};

const screen = { positionData: { screenW: 1920, screenH: 1080 } };
const mask = { layerMaskXml: { Top: { Max: 500 }, Bottom: { Max: 900 }, Left: { Max: 900 }, Right: { Max: 900 } } };
const crop = { cropData: { width: 1920, height: 1080 } };

test.for<[string, number, Rule, object, object[]]>([
  ['width', 1000, Rule.getLayerPositionX, { ...screen, isAuxLayer: true }, [{ unique: 'x', max: 920 }]],
  ['width', 1920, Rule.getLayerPositionX, { ...screen, isAuxLayer: false }, [{ unique: 'x', max: 249_040 }]],
  ['x', 300, Rule.getLayerPositionWidth, { ...screen, isAuxLayer: true }, [{ unique: 'width', max: 1620 }]],
  ['y', 300, Rule.getLayerPositionHeight, { ...screen, isAuxLayer: false }, [{ unique: 'height', max: 131_070 }]],
  [
    'width',
    1900,
    Rule.getLayerPositionX,
    { ...screen, isAuxLayer: true, isLocked: true, aspectNumber: 2 },
    [
      { unique: 'x', max: 100 },
      { unique: 'y', max: 170 },
      { unique: 'width', value: 1820, max: 1820 },
      { unique: 'height', value: 910, max: 980 },
    ],
  ],
  ['maskBottom', 700, Rule.getMaskTop, { ...mask, window: { height: 1000 } }, [{ unique: 'maskTop', max: 299 }]],
  ['maskBottom', 100, Rule.getMaskTop, { ...mask, window: { height: 1000 } }, [{ unique: 'maskTop', max: 500 }]],
  ['maskLeft', 5, Rule.getMaskRight, mask, []],
  ['positionWidth', 1000, Rule.getLayerCropX, crop, [{ unique: 'positionX', max: 920 }]],
  ['hueRamp', 30, Rule.getHueClip, {}, [{ unique: 'hueClip', max: 30 }]],
])('%s %i: %s', ([unique, value, callback, data, expected]) => {
  const places = { x: 100, y: 100, width: 2000, height: 1000 };
  // The moved value is spread last and so replaces a default of the same name. Mask fields come in
  // beside the places, because the mask rule looks for the window's side in the map.
  const attributes = new Map(Object.entries({ ...places, [unique]: value }).map(toAttribute));
  const moved = { ...toAttribute([unique, value])[1], relatedBiz: { callback, data } };
  expect(relateAttributes(moved, attributes)).toEqual(expected);
});
