/*
 * Presses the switching keys of the editor page, moves the T-bar and toggles programme editing.
 * The simple keys are made by one helper and go through clickAny, while the hurried action points
 * the mouse at the key itself and mixes in preset presses.
 */
import { switchKey, T_BAR } from '../../support/show/switchingVerbs';
import { type Action, onRoute } from '../action';
import { pickPreset } from './presetActions';

const key = (label: string, copies: number, reach: Action['reach']): Action => ({
  kind: label.toLowerCase(),
  copies,
  reach,
  run: ({ clickAny }) => clickAny(switchKey(label)),
});

export const SWITCHING_ACTIONS = onRoute('/editor', [
  key('CUT', 3, 'air'),
  key('TAKE', 3, 'air'),
  key('MATCH', 2, 'edit'),
  // SWAP is a setting of the console, which goes out with the next switch.
  key('SWAP', 1, 'view'),
  key('FREEZE', 2, 'air'),
  key('BLACK', 2, 'air'),
  {
    kind: 'T-bar',
    copies: 2,
    reach: 'air',
    async run({ dice, note, pickControl, moveTBar, passFrames }) {
      await pickControl(T_BAR);
      // The bar halts midway and then goes to an end: in three of four cases to 100, as in 40 to
      // 100, else back to 0.
      const stops = [dice.whole(10, 90), dice.chance(0.75) ? 100 : 0];
      note(stops.join(' to '));
      for (const percent of stops) {
        await moveTBar(percent);
        await passFrames(2);
      }
    },
  },
  {
    kind: 'programme edit',
    copies: 2,
    reach: 'edit',
    run: ({ clickAny }) => clickAny('.view-window .pgm-edit'),
  },
  {
    // This presses keys without waiting, also when they are disabled.
    kind: 'switch in a hurry',
    copies: 2,
    reach: 'air',
    async run(turn) {
      for (let presses = turn.dice.whole(3, 6); presses > 0; presses--) {
        const label = turn.dice.pick(['preset', 'preset', 'CUT', 'TAKE', 'MATCH', 'FREEZE']);
        if (label === 'preset') await turn.pressPreset(await pickPreset(turn));
        else {
          turn.note(label);
          // A plain click at the key's place, which does not ask whether the key is enabled.
          await turn.page.mouse.click(...(await turn.pointAt(switchKey(label))));
        }
      }
    },
  },
]);
