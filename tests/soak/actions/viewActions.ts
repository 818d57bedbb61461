/*
 * Changes what the operator sees: the chosen screens, the zoom, the folded panels and, through
 * CHANGE_PAGE, the page itself.
 */
import { type Action, onRoute } from '../action';

const ROWS = '.screen-chooser .screen-row > button';

export const VIEW_ACTIONS = onRoute('/editor', [
  {
    kind: 'choose screens',
    copies: 5,
    reach: 'view',
    async run({ dice, clickAny, withKey }) {
      await clickAny(ROWS);
      // Up to two more screens join the first. Only unpressed rows qualify, as a Control click on
      // a pressed one could drop it again.
      for (let more = dice.whole(0, 2); more > 0; more--)
        await withKey('Control', () => clickAny(`${ROWS}[aria-pressed=false]`));
    },
  },
  {
    kind: 'zoom',
    copies: 2,
    reach: 'view',
    async run({ page, dice, clickAny, pointAt }) {
      if (dice.chance(0.5)) return clickAny('.work-area :is([aria-label^="Zoom In"], [aria-label^="Zoom Out"])');
      await page.mouse.move(...(await pointAt('.layer-canvas', dice.between(0.1, 0.9), dice.between(0.1, 0.9))));
      await page.mouse.wheel({ deltaY: dice.whole(-400, 400) });
    },
  },
  {
    kind: 'fold a panel',
    copies: 2,
    reach: 'view',
    async run({ clickAny, until, untilCalm }) {
      await clickAny('[id^=fold-]');
      // The panel is unfolded within the same action, so later ones find its controls in place.
      await until('[id^=unfold-]');
      await untilCalm();
      await clickAny('[id^=unfold-]');
    },
  },
]);

export const CHANGE_PAGE: Action = {
  kind: 'change page',
  copies: 2,
  reach: 'view',
  run: ({ clickAny }) => clickAny('nav [data-route]:not([aria-current=page])'),
};
