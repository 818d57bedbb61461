import { findCommonObstacle } from '../../../kit/form/findCommonObstacle';
import type { Change, Setting } from '../../../kit/form/setting';
import { joinAnswers } from '../../api/changes/confirmChange';
import type { ChangeReply } from '../../api/client/serviceReply';
import { putScreenTestPattern } from '../../api/endpoints/screenOutput';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import { stopAll } from '../../foundation/utils/stopAll';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { findOutputsObstacle, listMemberShares } from '../model/memberShares';
import { readShare, type ScreenEntry, type ScreenShare, screenSetting } from '../model/screenSetting';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { settleTestPattern } from './testPatternRules';
import { DEFERRED_TYPES } from './testPatternTypes';

/**
 * The test pattern of screens as a setting. One request serves a screen, or a group of screens, on which the pattern is
 * one picture.
 */
export const testPatternSetting = screenSetting('testPattern', {
  serves: 'group',
  tag: DeviceReportTag.screenTestPatternTag,
  findObstacle: findOutputsObstacle,
  takesOff: ({ testPattern }) => testPattern.enable === OnOff.off,
  // A device refuses while it loads its pictures, because the patterns are among them.
  describeRefusal: ({ code }) =>
    code === ReplyCode.galleryLoading ? formatMessage({ id: 'wisdow.upload.file.importing' }) : undefined,
  async send(entries, device, isAlone) {
    const group = findGroupOf(entries);
    const [first, ...others] = entries;
    if (isAlone) return putScreenTestPattern([pickPattern(first)], device);
    if (group) return putScreenTestPattern([pickPattern(first)], { ...device, screenGuid: group });
    return joinAnswers(
      sendToScreen(first, device),
      others.map((entry) => sendToScreen(entry, device)),
    );
  },
});

type PatternEntry = ScreenEntry<'testPattern'>;

const pickPattern = ({ screenId, testPattern }: PatternEntry) => ({ testPattern, screenId });

/** Sends the pattern of one screen to its main device, where the screen may have an id of its own. */
function sendToScreen(entry: PatternEntry, device: { sn: string; seq: number }): Promise<ChangeReply> {
  const { sn, screenId } = readScreen(entry.guid) ?? { ...entry, ...device };
  const body = [pickPattern({ ...entry, screenId })];
  return putScreenTestPattern(body, { ...device, sn, screenGuid: entry.guid });
}

/** Finds the group that consists of these screens alone. Others in it, whose pattern is off, must not get this one. */
function findGroupOf(entries: readonly PatternEntry[]): string | undefined {
  if (entries.length === 1) return undefined;
  const state = useScreenStore.getState();
  const isMeant = ({ guid }: { guid: string }) => entries.some((entry) => entry.guid === guid);
  return state.superScreenList.find(
    ({ guid, normalScreenList }) =>
      normalScreenList.some(isMeant) &&
      listMemberShares(state, { guid, isSuperScreen: true, snList: [] }).every(isMeant),
  )?.guid;
}

interface HeldPattern {
  /** What the operator has entered and the devices do not have yet. */
  pattern?: ScreenTestPattern;
  isSending: boolean;
}

/** What comes of a change in the form. */
interface Outcome {
  pattern: ScreenTestPattern;
  /** Whether the change was one of the switch. Only that puts a pattern on a screen, or takes it off. */
  isSwitched: boolean;
}

const toChange =
  ({ pattern, isSwitched }: Outcome): Change<ScreenShare, ScreenTestPattern> =>
  ({ enable }) =>
    isSwitched ? pattern : { ...pattern, enable };

/**
 * Makes the setting of one form, in which patterns of some types wait until they are applied, or switched on or off.
 * All devices get the same pattern, but each screen shows it only if it did so before.
 */
export function createTestPatternForm(countsLevels: boolean) {
  const held = createAtom<HeldPattern>('test-pattern-form', { isSending: false });

  /**
   * Gives the pattern that the form shows. Another console may switch the pattern on or off while something waits here.
   */
  const read = ({ testPattern }: ScreenShare): ScreenTestPattern => ({
    ...(held.get().pattern ?? testPattern),
    enable: testPattern.enable,
  });

  function settle([first]: readonly ScreenShare[], change: Change<ScreenShare, ScreenTestPattern>) {
    if (!first) return undefined;
    const old = read(readShare(first));
    const next = change(old, first);
    // The screens may differ, so that the first one is already as the switch makes them all.
    const isSwitched = change({ ...old, enable: toOnOff(!old.enable) }, first).enable === next.enable;
    const pattern = settleTestPattern(old, next, countsLevels);
    return { pattern, isSwitched, waits: DEFERRED_TYPES.includes(pattern.type) && !isSwitched };
  }

  /** Sends what was entered. A refusal leaves it in the form. */
  async function sendHeld(things: readonly ScreenShare[], outcome: Outcome): Promise<boolean> {
    const { pattern } = outcome;
    held.set({ pattern, isSending: true });
    const isTaken = await testPatternSetting.set(things, toChange(outcome));
    held.set({ isSending: false, ...(!isTaken && { pattern }) });
    return isTaken;
  }

  const setting: Setting<ScreenShare, ScreenTestPattern> = {
    ...testPatternSetting,
    read,
    findObstacle(share) {
      if (held.get().isSending) return 'form.applying';
      return testPatternSetting.findObstacle(share);
    },
    watch: (things, onChange) =>
      stopAll(testPatternSetting.watch?.(things, onChange) ?? (() => {}), held.subscribe(onChange)),
    begin(things) {
      const before = held.get().pattern;
      const gesture = testPatternSetting.begin(things);
      return {
        move(change) {
          const next = settle(things, change);
          if (!next || isBarred(things)) return false;
          held.set({ isSending: false, ...(next.waits && { pattern: next.pattern }) });
          return next.waits || gesture.move(toChange(next));
        },
        end: gesture.end,
        cancel() {
          held.set({ isSending: false, ...(before && { pattern: before }) });
          gesture.cancel();
        },
      };
    },
    async set(things, change) {
      const next = settle(things, change);
      if (!next || isBarred(things)) return false;
      if (!next.waits && DEFERRED_TYPES.includes(next.pattern.type)) return sendHeld(things, next);
      held.set({ isSending: false, ...(next.waits && { pattern: next.pattern }) });
      return next.waits || testPatternSetting.set(things, toChange(next));
    },
  };

  const isBarred = (things: readonly ScreenShare[]) => findCommonObstacle(setting, things.map(readShare)) !== undefined;

  return {
    held,
    setting,
    async apply(things: readonly ScreenShare[]): Promise<void> {
      const { pattern, isSending } = held.get();
      const [first] = things;
      if (pattern && first && !isSending) await sendHeld(things, { pattern, isSwitched: false });
    },
  };
}
