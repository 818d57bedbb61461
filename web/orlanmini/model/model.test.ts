/*
 * Pins down the page's tables of connectors, models, border styles and built-in cards. Much of it
 * compares a table with the enumeration behind it, so a member added to one and not to the other
 * shows up here.
 */
import { expect, test } from 'vitest';
import { BORDER_STYLE_OPTIONS, listBorderStyles } from './borders';
import { INTERFACE_ICON_GROUP, LINK_TYPE_NAME, LOGIC_GROUP_NAME } from './connectors';
import { InterfaceCategory, InterfaceType, LayerBorderType, ModelId } from './enums';
import { FIXED_CARDS } from './fixedCards';
import { ModelDisplayName, ModelName } from './models';

/**
 * A numeric enumeration also has its numbers as keys at run time, which lead back to the names.
 * Only keys that are not numbers are kept.
 */
const namesOf = (enumeration: object) => Object.keys(enumeration).filter((name) => Number.isNaN(Number(name)));

test('what has a name, an empty name or none', () => {
  expect([LINK_TYPE_NAME[3], LINK_TYPE_NAME[255], LINK_TYPE_NAME[4]]).toEqual(['8K', 'invalid', undefined]);
  expect([LOGIC_GROUP_NAME[0], LOGIC_GROUP_NAME[13], LOGIC_GROUP_NAME[31558]]).toEqual(['Mix', '12G-SDI', '']);
  // Equal counts also show that no two categories share a number, since the later would replace
  // the earlier in the table.
  expect(Object.keys(LOGIC_GROUP_NAME)).toHaveLength(namesOf(InterfaceCategory).length);
  expect(INTERFACE_ICON_GROUP[InterfaceType.TYPE_C]).toBeUndefined();
});

test('the small desk has neither a border style nor a display name', () => {
  const lacking = (names: object) => namesOf(ModelId).filter((name) => !(name in names));
  expect(lacking(ModelName)).toEqual(['Zarn6', 'Gusk', 'OrlanMini']);
  expect(lacking(ModelDisplayName)).toEqual(['Gusk', 'OrlanMini']);
  expect(Object.values<number>(ModelName)).toContain(ModelId.Fyrn3);
});

test('each model offers its own border styles', () => {
  const { HARD_OUT, SOFT, HALO, HALO_IN, HALO_OUT, HARD_INNER } = LayerBorderType;
  // Five styles, one and none. The order counts as well: it follows the model's list of border
  // types, not the table of options.
  const offered = [ModelId.Morv, ModelId.KetlaPro, ModelId.Zoze1].map((id) => listBorderStyles(id).map((o) => o.attr));
  expect(offered).toEqual([[HARD_OUT, SOFT, HALO, HALO_IN, HALO_OUT], [HARD_INNER], []]);
  expect(BORDER_STYLE_OPTIONS.HARD_INNER[0].src).toBe(BORDER_STYLE_OPTIONS.HARD_OUT[0].src);
});

test('no two connectors of a built-in card share an id', () => {
  // Ids need to differ only within one model. `Selm2` and `Fyrn2` have the same ids for their OPT
  // connectors.
  for (const cards of Object.values(FIXED_CARDS)) {
    const connectors = Object.values(cards ?? {}).flatMap(({ connectors, subcard }) => [
      ...(connectors ?? []),
      ...(subcard?.connectors ?? []),
    ]);
    // Drops connectors without an id, such as the power connector of the small models, which would
    // otherwise count as equal.
    const ids = connectors.flatMap(({ interfaceId }) => interfaceId ?? []);
    expect(new Set(ids).size).toBe(ids.length);
  }
  // Each id joins the group number 100, the model's number and the connector's position, here 9 to
  // 12.
  expect(FIXED_CARDS[ModelId.Selm2]?.AUX?.connectors?.map(({ interfaceId }) => interfaceId)).toEqual([
    '100-28943-9',
    '100-28943-10',
    '100-28943-11',
    '100-28943-12',
  ]);
});
