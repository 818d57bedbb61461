import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { postScreenEdgeFusionMode } from '../../api/endpoints/screenOutput';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { changeScreenShares } from '../model/changeScreenShares';
import { readScreen, useScreenStore } from '../stores/screenStore';

const { screenEdgeFusionModeTag, screenFeatherTag } = DeviceReportTag;

type FusionEntry = DeviceScreenInfo['edgeFusion'] & { guid: string };

let runningCount = 0;

/** Switches the blending of screens, or changes its mode. True when the devices have taken it. */
export async function setEdgeFusionMode(entries: readonly FusionEntry[]): Promise<boolean> {
  // With a new mode the devices report feathers too, so both kinds of report get the same number.
  const seq = Math.max(tagSequence.next(screenEdgeFusionModeTag), tagSequence.next(screenFeatherTag));
  tagSequence.set(screenEdgeFusionModeTag, seq);
  tagSequence.set(screenFeatherTag, seq);
  const { setIsSettingEdgeFusion } = useScreenStore.getState();
  runningCount++;
  setIsSettingEdgeFusion(true);
  try {
    const failure = await repeatChange(() => postScreenEdgeFusionMode([...entries], { seq }));
    if (failure) {
      tellRefusal('', failure);
      return false;
    }
    // The new mode is shown without waiting for the report, so that the next change does not ask again.
    for (const { guid, ...edgeFusion } of entries) {
      for (const sn of readScreen(guid)?.snList ?? []) {
        changeScreenShares(sn, (share) => (share.guid === guid ? { ...share, edgeFusion } : share));
      }
    }
    return true;
  } finally {
    runningCount--;
    setIsSettingEdgeFusion(runningCount > 0);
  }
}
