import { isEqual } from '../../../common/isEqual';
import { findReplacedChoice } from '../../device/screenRules/seenChoice';
import { readSightTime } from '../../foundation/utils/readInputTime';
import { useEditorStore } from '../layerEditorStore';

/**
 * Why a press does not count that is meant for a region as a whole: others have just chosen its screen, and the operator
 * has still seen another one as the active region.
 */
export function findUnseenRegion(region = useEditorStore.getState().activatedScreen) {
  const unseen = findReplacedChoice(useEditorStore.getState().replacedChoices, readSightTime());
  return unseen && !isEqual(unseen.region, region) ? 'switching-look-changed' : undefined;
}
