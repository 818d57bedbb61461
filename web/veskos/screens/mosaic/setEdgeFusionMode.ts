import { changeOrTell } from '../../api/changes/changeOrTell';
import { postScreenEdgeFusionMode } from '../../api/endpoints/screenOutput';
import { drawAnswered } from '../../device/reports/reportBus';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { changeScreenShares } from '../model/changeScreenShares';
import { readScreen, useScreenStore } from '../stores/screenStore';

/** The reports of a new mode. The devices report feathers with it, so both kinds get the same number. */
const MODE_TAGS = [DeviceReportTag.screenEdgeFusionModeTag, DeviceReportTag.screenFeatherTag];

type FusionEntry = DeviceScreenInfo['edgeFusion'] & { guid: string };

let runningCount = 0;

/** Switches the blending of screens, or changes its mode. True when the devices have taken it. */
export async function setEdgeFusionMode(entries: readonly FusionEntry[]): Promise<boolean> {
  const seq = Math.max(...MODE_TAGS.map((tag) => tagSequence.next(tag)));
  for (const tag of MODE_TAGS) tagSequence.set(tag, seq);
  const { setIsSettingEdgeFusion } = useScreenStore.getState();
  runningCount++;
  setIsSettingEdgeFusion(true);
  try {
    if (!(await changeOrTell('', () => postScreenEdgeFusionMode([...entries], { seq })))) return false;
    // The new mode is shown without waiting for the report, so that the next change does not ask again.
    drawAnswered(seq, () => {
      for (const { guid, ...edgeFusion } of entries) {
        for (const sn of readScreen(guid)?.snList ?? []) {
          changeScreenShares(sn, (share) => (share.guid === guid ? { ...share, edgeFusion } : share));
        }
      }
    });
    return true;
  } finally {
    runningCount--;
    setIsSettingEdgeFusion(runningCount > 0);
  }
}
