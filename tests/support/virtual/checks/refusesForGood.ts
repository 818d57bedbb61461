import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import type { MakeCheck } from '../Stage';
import { compareLooks, readDeviceLook } from './readLook';

/** After this time whatever an edit has begun is over. */
const SETTLING_MS = 500;

/** An edit that has failed leaves the programme as it was. */
export const refusesForGood: MakeCheck = (stage) => {
  /** How often anybody but this edit may have changed the programme. */
  let otherCount = 0;
  /** When the newest press came, and the one before, whose work may still go on. */
  let [pressedAtMs, earlierAtMs] = [-Infinity, -Infinity];

  return {
    onStep({ by }) {
      if (by === 'fault') return;
      otherCount++;
      [earlierAtMs, pressedAtMs] = [pressedAtMs, performance.now()];
    },
    onChange({ request, isFromOther }) {
      if (request === undefined || isFromOther) otherCount++;
    },
    onWish(wish, result) {
      if (wish !== 'edit' || !(result instanceof Promise) || pressedAtMs - earlierAtMs < SETTLING_MS) return;
      const before = readDeviceLook(stage, RegionFlag.PGM);
      const countBefore = otherCount;
      const compare = (value: unknown) => {
        if (value !== false || countBefore !== otherCount) return;
        const difference = compareLooks(before, readDeviceLook(stage, RegionFlag.PGM));
        if (difference.shown.length + difference.really.length > 0)
          stage.report('an edit that failed leaves the programme changed', difference);
      };
      result.then(
        (value) => setTimeout(compare, SETTLING_MS, value),
        () => {},
      );
    },
  };
};
