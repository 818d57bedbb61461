/*
 * Derives a layout from the default one by splitting each preset area in two, the second half
 * going to the companion program. Other areas pass through unchanged.
 */
import { ConsoleKeyCode as Key } from '../../../web/veskos/foundation/enums/desk';
import { AreaCombination, type ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import type { KeyAreaConfig, KeyConfig } from '../../../web/veskos/foundation/types/deskConfig';
import { createDefaultLayout, type DeskLayout } from './defaultLayouts';

const KEYS_PER_AREA = 16;

/**
 * The default layout of a larger console, whose presets give the second half of their keys to the companion program.
 */
export function createCompanionLayout(model: ConsoleDeviceModel): DeskLayout {
  const layout = createDefaultLayout(model);
  const areaList = layout.areaList.flatMap((area) => (area.areaType === CommandCategory.preset ? halve(area) : [area]));
  return { ...layout, areaList };
}

/**
 * Of 32 keys, the first 16 remain presets and the 17th becomes key 1 of the companion area. That
 * area takes the next `areaFixId`, so the two do not share one.
 */
function halve({ areaFixId, keyList }: KeyAreaConfig): KeyAreaConfig[] {
  // Numbering restarts at 1 in each half. The sixteenth key turns pages, whatever the mode of the
  // others.
  const toArea = (keys: KeyConfig[], areaType: CommandCategory, mode: Key) => ({
    areaFixId: areaType === CommandCategory.companion ? areaFixId + 1 : areaFixId,
    areaType,
    combination: AreaCombination.non_combination,
    keyList: keys.map((key, place) => ({
      ...key,
      keyIndex: place + 1,
      keyMode: place + 1 === KEYS_PER_AREA ? Key.pageDown : mode,
    })),
  });
  return [
    toArea(keyList.slice(0, KEYS_PER_AREA), CommandCategory.preset, Key.preset),
    toArea(keyList.slice(KEYS_PER_AREA), CommandCategory.companion, Key.companionPlugin),
  ];
}
