import type { Change, Setting } from '../../../kit/form/setting';
import { putScreenTestPattern } from '../../api/endpoints/screenOutput';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { formatMessage } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import { stopAll } from '../../foundation/utils/stopAll';
import { findOutputsObstacle } from '../model/memberShares';
import { type ScreenShare, screenSetting } from '../model/screenSetting';
import { useScreenStore } from '../stores/screenStore';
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
  // A device refuses while it loads its pictures, because the patterns are among them.
  describeRefusal: ({ code }) =>
    code === ReplyCode.galleryLoading ? formatMessage({ id: 'wisdow.upload.file.importing' }) : undefined,
  send(entries, seq, device) {
    const [{ screenId, testPattern, guid }] = entries;
    return putScreenTestPattern([{ testPattern, screenId }], findGroupOf(entries) ?? guid, seq, device);
  },
});

const findGroupOf = (members: readonly { guid: string }[]) =>
  members.length === 1
    ? undefined
    : useScreenStore
        .getState()
        .superScreenList.find(({ normalScreenList }) =>
          members.every(({ guid }) => normalScreenList.some((member) => member.guid === guid)),
        )?.guid;

/** Reads a share again, as the form hands it in as it was when the gesture began. */
const readShare = (share: ScreenShare): ScreenShare => ({
  ...(readDeviceScreenList(share.sn).find(({ guid }) => guid === share.guid) ?? share),
  sn: share.sn,
});

interface HeldPattern {
  /** What the operator has entered and the devices do not have yet. */
  pattern?: ScreenTestPattern;
  isSending: boolean;
}

/**
 * Makes the setting of one form, in which patterns of some types wait until they are applied, or switched on or off.
 * All devices get the same pattern.
 */
export function createTestPatternForm(countsLevels: boolean) {
  const held = createAtom<HeldPattern>('test-pattern-form', { isSending: false });

  /**
   * Gives the pattern that the form shows. Another console may switch the pattern on or off while something waits here.
   */
  function read(share: ScreenShare): ScreenTestPattern {
    const { pattern, isSending } = held.get();
    if (!pattern) return share.testPattern;
    return isSending ? pattern : { ...pattern, enable: share.testPattern.enable };
  }

  function settle([first]: readonly ScreenShare[], change: Change<ScreenShare, ScreenTestPattern>) {
    if (!first) return undefined;
    const old = read(readShare(first));
    const pattern = settleTestPattern(old, change(old, first), countsLevels);
    return { pattern, waits: DEFERRED_TYPES.includes(pattern.type) && pattern.enable === old.enable };
  }

  /** Sends what was entered. A refusal leaves it in the form. */
  async function sendHeld(things: readonly ScreenShare[], pattern: ScreenTestPattern): Promise<boolean> {
    held.set({ pattern, isSending: true });
    const isTaken = await testPatternSetting.set(things, () => pattern);
    held.set({ isSending: false, ...(!isTaken && { pattern }) });
    return isTaken;
  }

  const setting: Setting<ScreenShare, ScreenTestPattern> = {
    ...testPatternSetting,
    read,
    findObstacle: (share) => (held.get().isSending ? 'form.applying' : testPatternSetting.findObstacle(share)),
    watch: (things, onChange) =>
      stopAll(testPatternSetting.watch?.(things, onChange) ?? (() => {}), held.subscribe(onChange)),
    begin(things) {
      const before = held.get().pattern;
      const gesture = testPatternSetting.begin(things);
      return {
        move(change) {
          const next = settle(things, change);
          if (!next || things.some(setting.findObstacle)) return false;
          held.set({ isSending: false, ...(next.waits && { pattern: next.pattern }) });
          return next.waits || gesture.move(() => next.pattern);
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
      if (!next || things.some(setting.findObstacle)) return false;
      if (!next.waits && DEFERRED_TYPES.includes(next.pattern.type)) return sendHeld(things, next.pattern);
      held.set({ isSending: false, ...(next.waits && { pattern: next.pattern }) });
      return next.waits || testPatternSetting.set(things, () => next.pattern);
    },
  };

  return {
    held,
    setting,
    async apply(things: readonly ScreenShare[]): Promise<void> {
      const { pattern, isSending } = held.get();
      const [first] = things;
      if (pattern && first && !isSending) await sendHeld(things, read(readShare(first)));
    },
  };
}
