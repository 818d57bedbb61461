import type { Page } from 'puppeteer-core';
import { deviceVerbs } from './deviceVerbs';
import { handsOn } from './hands';
import { layerVerbs } from './layerVerbs';
import { presetVerbs } from './presetVerbs';
import { screenVerbs } from './screenVerbs';
import { switchingVerbs } from './switchingVerbs';

/** All that an operator can do, on the page's own controls, in English. It needs no test runner. */
export function verbsOn(page: Page) {
  const hands = handsOn(page);
  return {
    ...hands,
    ...deviceVerbs(hands),
    ...screenVerbs(hands),
    ...layerVerbs(hands),
    ...presetVerbs(hands),
    ...switchingVerbs(hands),
  };
}
