import { isEqual } from '../../../../web/common/isEqual';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';
import { isRoutine } from '../virtualService';
import { compareLooks, readDeviceLook, readStateLook } from './readLook';

/** After this time whatever an edit has begun is over. */
const SETTLING_MS = 500;
/** Says that a change may have been made, since no answer came. */
const DOUBT = /may have been done/;

/** An edit that has failed leaves the programme as it was. */
export const refusesForGood: MakeCheck = (stage) => {
  /** The steps that have changed the programme, in their order. */
  const changers: (Step | undefined)[] = [];
  /**
   * What each step has asked of the devices, besides the selection. An edit that needs one request is done as a whole or not
   * at all.
   */
  const requests = new Map<Step | undefined, Set<string>>();
  /** How many edits were begun. What a later one has changed may leave with the one before it. */
  let editCount = 0;
  /** How often the project was closed. Whatever is under way then is given up, and nobody is told. */
  let closedCount = 0;
  /** Whether another console has taken the devices out of the project. The page gives up their edits just the same. */
  let haveLeft = false;

  return {
    onStep({ name }) {
      if (name === 'reopenProject') closedCount++;
      haveLeft ||= name === 'devicesLeave';
    },
    onSend(name) {
      if (!isRoutine(name) && !name.endsWith('/select'))
        requests.set(findCause(), new Set(requests.get(findCause())).add(name));
    },
    onChange({ before, after }) {
      const [was, is] = [before, after].map((state) => readStateLook(state, RegionFlag.PGM));
      if (!isEqual(was, is)) changers.push(findCause());
    },
    onWish(wish, result) {
      if (wish === 'set' || wish === 'edit') editCount++;
      if (wish !== 'edit' || !(result instanceof Promise)) return;
      const [step, before, { length }] = [findCause(), readDeviceLook(stage, RegionFlag.PGM), changers];
      const [openCount, ownCount] = [closedCount, editCount];
      const compare = (value: unknown) => {
        if (
          value !== false ||
          haveLeft ||
          closedCount > openCount ||
          editCount > ownCount ||
          changers.slice(length).some((one) => one !== step)
        )
          return;
        const isWhole = requests.get(step)?.size === 1;
        if (isWhole && stage.listWords(step).some((text) => DOUBT.test(text))) return;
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
