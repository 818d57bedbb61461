/*
 * Pads a device with inputs up to a wanted count, then replaces its source groups with new ones
 * built over all the inputs it now has, old ones included. Ids are handed out upwards, new inputs
 * first and groups after them.
 */
import { SubcardType } from '../../../web/veskos/foundation/enums/cards';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { SourceGroup } from '../../../web/veskos/foundation/types/source';
import type { DeviceState } from '../state';
import { createInterface } from './createInterface';
import { getCategory, isInput } from './lookups';
import { setSignal } from './signal';

/** The first id of the many inputs, far above all others. */
const FIRST_ID = 10_001;
const GROUP_SIZE = 5;
const WITHOUT_SIGNAL_EVERY = 10;

/** Fills a switcher with inputs until there are that many, on the cards that it has, and puts five into each group. */
export function seedManySources(device: DeviceState, sourceCount: number): void {
  const [model] = device.interfaceList.filter(isInput);
  const cards = device.subcardList.filter(({ cardType }) => cardType === SubcardType.Input);
  if (!model) return;
  const { type } = model.auxiliaryInfo.connectorInfo;
  const oldCount = device.interfaceList.filter(isInput).length;

  for (let at = 0; at < sourceCount - oldCount; at++) {
    const card = cards[at % cards.length];
    // Without input cards the index is NaN and finds no card, so a device that needs more inputs
    // is left before its groups are touched.
    if (!card) return;
    // Inputs go round the cards, and the connector goes up by one after each round: with 2 cards,
    // the third input is on the first card at connector 101.
    const record = createInterface(device.baseInfo, card, {
      interfaceId: FIRST_ID + at,
      connectorId: 100 + Math.floor(at / cards.length),
      type,
      category: getCategory(model),
      alias: `Source ${at + 1}`,
    });
    setSignal(record, at % WITHOUT_SIGNAL_EVERY === 0 ? 'none' : 'good');
    device.interfaceList.push(record);
  }

  const ids = device.interfaceList.filter(isInput).map(({ interfaceId }) => interfaceId);
  // Counting the old inputs too keeps groups clear of the new ids: 12 old and 88 new inputs end at
  // 10088, and groups start at 10101.
  const firstGroupId = FIRST_ID + ids.length;
  device.inputSourceGroupList = Array.from(
    { length: Math.ceil(ids.length / GROUP_SIZE) },
    (_, at): SourceGroup => ({
      groupId: firstGroupId + at,
      groupName: `Group ${at + 1}`,
      parentId: -1,
      order: at,
      sourceList: ids
        .slice(at * GROUP_SIZE, (at + 1) * GROUP_SIZE)
        .map((sourceId, zorder) => ({ sourceId, sourceType: LayerSourceType.input, zorder })),
    }),
  );
  device.lastSourceId = firstGroupId + device.inputSourceGroupList.length;
}
