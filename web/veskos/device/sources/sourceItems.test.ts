/*
 * Checks the size that an input gives its source, and the order in which a name is looked up.
 */
import { expect, it } from 'vitest';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { toInputSourceItem } from './sourceItems';
import { getSourceName } from './sourceName';

/**
 * The crop ids are swapped on purpose: input 1 holds crop 2, and input 2 holds crop 1.
 */
const input = (interfaceId: number, alias: string, measuredWidth = 0) =>
  ({
    sn: 'A',
    interfaceId,
    general: { name: 'Camera' },
    auxiliaryInfo: { alias },
    crops: [{ cropId: 3 - interfaceId, name: `Crop of ${interfaceId}` }],
    actualThumbTiming: { width: measuredWidth, height: 720 },
    presetThumbTiming: { width: 1920, height: 1080 },
  }) as InterfaceRecord;

// A measured width of 0 discards the measured height of 720 too, so the whole preset size applies.
it.each([
  [1280, { width: 1280, height: 720 }],
  [0, { width: 1920, height: 1080 }],
])('an input that measures a width of %i gives a source of %j', (width, size) => {
  expect(toInputSourceItem([input(1, '', width), input(2, '')])).toMatchObject({ sn: 'A', sourceId: 1, ...size });
});

// A name wins over the alias, the alias fills in for an empty name, and the unknown id 9 gives an
// empty string.
it.each([
  [LayerSourceType.input, 1, 'Camera'],
  [LayerSourceType.input, 2, 'IN 2'],
  [LayerSourceType.crop, 1, 'Crop of 2'],
  [LayerSourceType.input, 9, ''],
])('the source of type %i with id %i is called "%s"', (type, id, name) => {
  const nameless = { ...input(2, 'IN 2'), general: { name: '' } };
  expect(getSourceName([input(1, 'IN 1'), nameless], id, type)).toBe(name);
});
