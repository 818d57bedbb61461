/*
 * Works the table of source backups on the device page: one action flips a random switch, the
 * other fills both rows of the last pair with sources. Either may open a dialog, so both finish
 * through confirmIfAsked, and the pairing calls it twice because clearing a pair and choosing its
 * sources can each raise the question.
 */
import { DIALOG_OK } from '../../support/show/screenVerbs';
import { type Action, onRoute, type Turn } from '../action';

const TABLE = '.source-backup';
const ACTIONS = `${TABLE}-actions button`;
const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';

/** Confirms the question that comes when backups would end. */
async function confirmIfAsked(turn: Turn): Promise<void> {
  // The dialog is counted once only, so the page has to settle first or a late one would be
  // missed.
  await turn.untilCalm();
  if ((await turn.count(DIALOG_OK)) === 0) return;
  await turn.click(DIALOG_OK);
  await turn.untilGone(DIALOG_OK);
}

async function chooseSource(turn: Turn, place: number): Promise<void> {
  await turn.clickAny(`${TABLE} tbody:last-of-type tr:nth-child(${place}) .ant-select`);
  await turn.until(DROPDOWN);
  await turn.clickAny(
    `${DROPDOWN} .ant-select-tree-treenode:not(.ant-select-tree-treenode-disabled) .ant-select-tree-title`,
  );
  // The next call waits for an open dropdown and would take this one for its own if it were still
  // closing.
  await turn.untilGone(DROPDOWN);
}

const BACKUPS: Action[] = [
  {
    kind: 'switch the backup',
    copies: 1,
    // A backup that is on air gives way to its main source.
    reach: 'air',
    async run(turn) {
      await turn.clickAny(`${TABLE} [role=switch]`);
      await confirmIfAsked(turn);
    },
  },
  {
    kind: 'pair two sources',
    copies: 2,
    reach: 'air',
    async run(turn) {
      const off = `${TABLE} [role=switch][aria-checked=false]`;
      if ((await turn.count(off)) > 0) await turn.clickAny(off);
      await turn.untilCalm();
      if ((await turn.count(`${TABLE} tbody`)) > 2) {
        await turn.clickAny(`${ACTIONS}:last-child`);
        await confirmIfAsked(turn);
      }
      await turn.endPreparation();
      await turn.clickAny(`${ACTIONS}:first-child`);
      for (const place of [1, 2]) await chooseSource(turn, place);
      await confirmIfAsked(turn);
    },
  },
];

export const BACKUP_ACTIONS = onRoute('/device', BACKUPS);
