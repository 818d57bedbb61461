import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo } from '../../../../web/veskos/foundation/types/screen';
import { A, B, MAIN } from '../../showBench';
import type { MakeCheck } from '../Stage';
import type { Change } from '../virtualService';

const HOLDS: Record<string, { word: string; isOn(share: DeviceScreenInfo): boolean }> = {
  'POST vexhub/screen/ftb': { word: 'BLACK', isOn: ({ ftb }) => ftb.enable === OnOff.on },
  'POST vexhub/screen/freeze': { word: 'FREEZE', isOn: ({ freeze }) => freeze === OnOff.on },
};
/** So long the page needs to learn what a device holds that has come back. */
const READING_MS = 1000;
/** So long it may take a device for away whose return no report has told. */
const REREADING_MS = 30_000;
/** So long the page may not hear what a device has done, while reports are late. */
const LATEST_REPORT_MS = 4000;
const DELAYS_REPORTS = /^((late|stale)Reports|disorder)$/;

const listShares = (state: Change['after']) =>
  [A, B].flatMap((sn) => state.devices[sn]?.screenList.filter(({ guid }) => guid === MAIN) ?? []);
const isMixed = (state: Change['after'], { isOn }: (typeof HOLDS)[string]) =>
  listShares(state).some(isOn) && !listShares(state).every(isOn);
/** A press works on the devices that are there, whatever one shows that is away. */
const areThere = ({ devices }: Change['after']) => [A, B].every((sn) => devices[sn]?.baseInfo.online);

/**
 * A screen of several devices that is black or frozen only by halves becomes so as a whole with the next press. Only a
 * press that has ended that by halves is repeated.
 */
export const holdsWholeScreens: MakeCheck = (stage) => {
  /** The kinds of requests that were last to end a hold, with none begun since. */
  const ending = new Set<string>();
  let backAtMs = -Infinity;
  let readingMs = READING_MS;
  let reportMs = 0;
  /** When a screen was last held in one half and not in the other, by the kinds of requests. */
  const mixedAtMs = new Map<string, number>();
  return {
    onStep({ name }) {
      if (name === 'lostReports') readingMs = REREADING_MS;
      if (DELAYS_REPORTS.test(name)) reportMs = LATEST_REPORT_MS;
    },
    onArrival(name, body) {
      const hold = HOLDS[name];
      const { ftb, freeze, screenGuidList } = (body ?? {}) as {
        ftb?: { enable: OnOff };
        freeze?: OnOff;
        screenGuidList?: string[];
      };
      if (!hold || !screenGuidList?.includes(MAIN)) return;
      const { state } = stage.service;
      const isKnown =
        areThere(state) &&
        performance.now() - backAtMs > readingMs &&
        performance.now() - (mixedAtMs.get(name) ?? -Infinity) >= reportMs;
      const isEnd = (ftb?.enable ?? freeze) === OnOff.off;
      if (isKnown && isMixed(state, hold) && isEnd && !ending.has(name))
        stage.report(`a second press of ${hold.word} brings half a screen back`);
      if (isEnd) ending.add(name);
    },
    onChange({ before, after }) {
      if (areThere(after) && !areThere(before)) backAtMs = performance.now();
      for (const [name, hold] of Object.entries(HOLDS)) {
        if (isMixed(after, hold) && !isMixed(before, hold)) mixedAtMs.set(name, performance.now());
        const count = (state: Change['after']) => listShares(state).filter(hold.isOn).length;
        if (count(after) > count(before)) ending.delete(name);
      }
    },
  };
};
