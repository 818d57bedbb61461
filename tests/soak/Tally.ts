import type { Action } from './action';
import { ACTIONS } from './drawActions';
import type { Outcome } from './playAction';

/** In how many draws each kind of action must have an effect at least once. */
const MOST_IDLE_DRAWS = 12;
/** The least share of draws that must change a device, of all that are meant to. */
const LEAST_EFFECTIVE_SHARE = 0.5;

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);

/** Counts the actions, so that a run in which the hands miss the controls cannot pass. */
export class Tally {
  private readonly rows = ACTIONS.map((action) => ({ action, drawn: 0, played: 0, changed: 0 }));

  add(action: Action, outcome: Outcome): void {
    for (const row of this.rows.filter((one) => one.action === action)) {
      row.drawn++;
      if (outcome !== 'impossible') row.played++;
      if (outcome === 'changed a device') row.changed++;
    }
  }

  listFaults(): string[] {
    const idle = this.rows.filter(
      ({ action, drawn, played, changed }) =>
        drawn >= MOST_IDLE_DRAWS && (action.reach === 'view' ? played : changed) === 0,
    );
    const meant = this.rows.filter(({ action }) => action.reach !== 'view');
    const [drawn, changed] = [sum(meant.map((row) => row.drawn)), sum(meant.map((row) => row.changed))];
    return [
      ...idle.map((row) => `"${row.action.kind}" did nothing in ${row.drawn} draws`),
      ...(changed > drawn * LEAST_EFFECTIVE_SHARE ? [] : [`only ${changed} of ${drawn} draws changed a device`]),
    ];
  }

  toTable(): (string | number)[][] {
    const columns = ['drawn', 'played', 'changed'] as const;
    return [
      ['action', 'drawn', 'possible', 'changed a device'],
      ...this.rows.map((row) => [row.action.kind, ...columns.map((column) => row[column])]),
      ['all', ...columns.map((column) => sum(this.rows.map((row) => row[column])))],
    ];
  }
}
