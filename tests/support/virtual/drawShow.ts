import { createRandom } from '../../../simulator/createRandom';
import { atHandSpeed } from './coincidences';
import { STEP_NAMES } from './playShow';
import type { Side, Step } from './Stage';

/**
 * How many kinds of steps a show has, at most, of each side. A fault needs two or three kinds that belong together. Drawn
 * among all, these would hardly ever meet, so each show has a few kinds alone, which then come again and again.
 */
const MOST_KINDS: Record<Side, number> = { own: 4, desk: 3, other: 1, fault: 2 };
/** Most steps follow at once, since it is the overlap that matters. After some, everything has ended. */
const PAUSES_MS = [0, 0, 5, 20, 60, 60, 300, 1000, 2500];

/**
 * What an operator does on end, whether on the page or the desk, when he works on one thing. Every second show keeps to
 * one of these.
 */
const WORKS = [
  // building a look
  'select region move order source create delete deleteSelected undo sourceTab pgmEdit dropText dropPicture layer holdLayer del holdDel full top bottom copy device smallLayer',
  // screens and sources
  'mosaic moveOutput createScreen renameScreen deleteScreen chooseBackup backup source device screen create select region cut load smallLoad',
  // switching
  'cut take match tbar load save move create previewKeyFrames pickColour pickInputColour endPick swap',
  // emergencies
  'freeze black pgmEdit screen smallFreeze smallBlack smallScreen cover uncover',
  // presets
  'save openSave confirmSave load cut preset loadToPgm deletePreset smallLoad',
  // projects that come and go
  'reopenProject devicesLeave addFonts move source slideLayer type undo pickColour pickInputColour cover load take dropPicture create delete',
  // settings
  'select slideLayer slideScreen slideInput chooseLayer paintLayer chooseScreen chooseInput letGo type typeName typeWords dropText enter escape holdStep undo load take knob fader border opacity inputPicture screenPicture cutFill testPattern',
].map((names) => new Set(names.split(' ')));

/** Most faults need something that takes long, so that others can overtake it. Every second show has only that trouble. */
const SLOW = /^(slow|busyPage|noAnswer)/;

/** What an operator has done when he begins. Keys, knobs and fields work on a selected layer, and texts need PGM EDIT. */
const OPENINGS = [[], ['select'], ['select'], ['pgmEdit', 'select']];

/** Draws a show of so many steps. The same seed gives the same one. */
export function drawShow(seed: number, length: number): Step[] {
  const random = createRandom(seed);
  const below = (limit: number) => Math.floor(random() * limit);
  const pick = <Item>(items: readonly Item[]) => items[below(items.length)] as Item;
  const work = below(2) ? pick(WORKS) : undefined;
  const isSlow = below(2) > 0;
  const kinds = (Object.keys(MOST_KINDS) as Side[]).flatMap((by) => {
    const names = STEP_NAMES[by].filter((name) =>
      by === 'fault' ? !isSlow || SLOW.test(name) : !work || work.has(name),
    );
    return Array.from({ length: below(MOST_KINDS[by] + 1) }, () => ({ by, name: pick(names) }));
  });
  if (kinds.length === 0) return [];
  // Nobody knows how much the real devices refuse.
  const devices: Step[] = below(2) ? [{ by: 'fault', name: 'strictDevices', lot: 0, waitMs: 0 }] : [];
  const opening = pick(OPENINGS).map((name): Step => ({ by: 'own', name, lot: below(100), waitMs: 500 }));
  const drawn = Array.from({ length }, () => ({ ...pick(kinds), lot: below(100), waitMs: pick(PAUSES_MS) }));
  return atHandSpeed([...devices, ...opening, ...drawn].slice(0, length));
}
