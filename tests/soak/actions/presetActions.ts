/*
 * Loads, saves, overwrites, renames and deletes presets on the editor page. The serials come from
 * the page's own dump of the show, and a picked serial leads to the item in the panel. Changes to
 * the list end in confirm(), which answers the dialog and reports a refusal as NothingToChoose.
 * Saving and deleting are held back at the limits, so the list stays between them.
 */
import { PRESET_PANEL, presetItem, presetTool } from '../../support/show/presetVerbs';
import { DIALOG, DIALOG_OK } from '../../support/show/screenVerbs';
import { onRoute, type Turn } from '../action';
import { NothingToChoose } from '../Dice';

/** How many presets there may be. A growing list would otherwise pass for a leak. */
const [FEWEST_PRESETS, MOST_PRESETS] = [4, 10];

const listSerials = ({ page }: Turn) => page.evaluate(() => globalThis.dumpShow().presets.map(({ serial }) => serial));

export async function pickPreset(turn: Turn): Promise<number> {
  const serial = turn.dice.pick(await listSerials(turn));
  turn.note(`preset ${serial}`);
  return serial;
}

async function load(turn: Turn, isToAir: boolean): Promise<void> {
  const toggleTo = (target: string) => presetTool(`Load to ${target}`);
  const [wanted, other] = isToAir ? [toggleTo('PGM'), toggleTo('PVW')] : [toggleTo('PVW'), toggleTo('PGM')];
  // The wanted target counts as set when its button is on the page. If it is missing, the other
  // button is clicked to toggle, and this comes before the load so that the preset goes to the
  // right place.
  if ((await turn.count(wanted)) === 0) await turn.clickAny(other);
  await turn.loadPreset(await pickPreset(turn));
}

async function command(turn: Turn, entry: 'Overwrite' | 'Rename' | 'Delete'): Promise<void> {
  const item = presetItem(await pickPreset(turn));
  await turn.scrollTo(PRESET_PANEL, item);
  // The menu is opened from the item's own button, so the mouse is first brought over the item.
  await turn.page.hover(item);
  await turn.useMenu(`${item} .more`, entry);
}

/** Confirms the open dialog, or cancels it when it says why it cannot be confirmed. */
async function confirm(turn: Turn, name?: string): Promise<void> {
  await turn.until(DIALOG_OK);
  if (name) {
    // Keys go to whatever has the focus, so typing before the field has it would lose the name or
    // set off shortcuts.
    await turn.until('#preset-name:focus');
    await turn.page.keyboard.type(name);
  }
  const isPossible = (await turn.count(`${DIALOG_OK}:enabled`)) > 0;
  await turn.click(isPossible ? DIALOG_OK : `${DIALOG} .ant-modal-footer button:first-child`);
  await turn.untilGone(DIALOG);
  // Thrown only after the dialog has been cancelled and is gone, so that it does not cover the
  // page for the next action.
  if (!isPossible) throw new NothingToChoose();
}

const inventName = ({ dice }: Turn) => `Look ${dice.whole(0, 99_999)}`;

export const PRESET_ACTIONS = onRoute('/editor', [
  { kind: 'load to preview', copies: 4, reach: 'edit', run: (turn) => load(turn, false) },
  { kind: 'load to programme', copies: 2, reach: 'air', run: (turn) => load(turn, true) },
  {
    kind: 'save a preset',
    copies: 2,
    reach: 'edit',
    async run(turn) {
      if ((await listSerials(turn)).length >= MOST_PRESETS) throw new NothingToChoose();
      await turn.clickAny(presetTool('Save preset'));
      await confirm(turn, inventName(turn));
    },
  },
  {
    kind: 'overwrite a preset',
    copies: 1,
    reach: 'edit',
    run: (turn) => command(turn, 'Overwrite').then(() => confirm(turn)),
  },
  {
    kind: 'rename a preset',
    copies: 1,
    reach: 'edit',
    run: (turn) => command(turn, 'Rename').then(() => confirm(turn, inventName(turn))),
  },
  {
    kind: 'delete a preset',
    copies: 2,
    reach: 'edit',
    async run(turn) {
      // With four presets none is deleted, with five one may go.
      if ((await listSerials(turn)).length <= FEWEST_PRESETS) throw new NothingToChoose();
      await command(turn, 'Delete');
      await confirm(turn);
    },
  },
]);
