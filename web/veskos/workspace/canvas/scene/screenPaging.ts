import { clamp } from '../../../../common/clamp';
import { isEqual, keepIfEqual } from '../../../../common/isEqual';
import { findScreenByGuid } from '../../../device/screenRules/screenLookup';
import { createAtom } from '../../../foundation/stores/atom';
import { watchFields } from '../../../foundation/stores/storeFields';
import type { ActivatedScreen } from '../../../foundation/types/screenRecord';
import { stopAll } from '../../../foundation/utils/stopAll';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { activeScreenGuidAtom } from '../../../layers/multiviewer/editedMultiviewer';
import { activateScreenFromList } from '../../../layers/screenActivation';

export const MAX_DRAWN_SCREENS = 8;

export interface ScreenPaging {
  /** The guids of all screens on view. */
  guids: readonly string[];
  drawStartIndex: number;
  /** The screen that has the canvas to itself. */
  fullscreenGuid?: string;
}

/** @owner stores */
export const screenPagingAtom = createAtom<ScreenPaging>('screen-paging', { guids: [], drawStartIndex: 0 });

export const listDrawnScreens = ({ guids, drawStartIndex, fullscreenGuid }: ScreenPaging) =>
  fullscreenGuid ? [fullscreenGuid] : guids.slice(drawStartIndex, drawStartIndex + MAX_DRAWN_SCREENS);

const clampStart = (index: number, count: number, maximum = MAX_DRAWN_SCREENS) => clamp(index, 0, count - maximum);

/** Brings the first screen that is new in the list into view. */
export function computeDrawStartIndex(
  before: readonly string[],
  now: readonly string[],
  maximum: number,
  start: number,
) {
  if (now.length <= maximum || now.length > before.length + 2) return 0;
  if (isEqual(before, now)) return start;
  const differing = now.findIndex((guid, at) => guid !== before[at]);
  return clampStart(differing < 0 ? now.length - 1 : differing, now.length, maximum);
}

function change(fields: Partial<ScreenPaging>): void {
  const old = screenPagingAtom.get();
  screenPagingAtom.set(keepIfEqual(old, { ...old, ...fields }));
}

export function turnScreenPage(direction: 1 | -1): void {
  const { guids, drawStartIndex } = screenPagingAtom.get();
  change({ drawStartIndex: clampStart(drawStartIndex + direction * MAX_DRAWN_SCREENS, guids.length) });
}

export const setFullscreenScreen = (fullscreenGuid: string | undefined) => change({ fullscreenGuid });

/** Keeps the pages in step with the screens on view. Gives the function that ends it. */
export function followViewScreens(): () => void {
  let lastActivated: ActivatedScreen | undefined;

  function update(): void {
    const { viewScreenList, screenListModel, activatedScreen } = useEditorStore.getState();
    const multiviewer = activeScreenGuidAtom.get();
    const screens = (multiviewer ? [multiviewer] : viewScreenList).flatMap(
      (guid) => findScreenByGuid(guid, screenListModel) ?? [],
    );
    const members = screens.flatMap((screen) => (screen.isSuperScreen ? (screen.normalScreenList ?? []) : screen));
    const guids = [...new Set(members.map(({ guid }) => guid))];
    const old = screenPagingAtom.get();
    const fullscreenGuid = guids.find((guid) => guid === old.fullscreenGuid);
    const paging = {
      guids,
      // When the screens are no longer shown one alone, the canvas comes back to the page that it was on.
      drawStartIndex: fullscreenGuid
        ? clampStart(old.drawStartIndex, guids.length)
        : computeDrawStartIndex(old.guids, guids, MAX_DRAWN_SCREENS, old.drawStartIndex),
      fullscreenGuid,
    };
    // A newly activated screen is brought into view, because the toolbar and the desk edit it.
    const isNew = activatedScreen !== lastActivated;
    lastActivated = activatedScreen;
    change(isNew && activatedScreen ? reveal(paging, activatedScreen.guid) : paging);
  }

  /** Another screen becomes the edited one when the pages leave it, or keys would change and delete what nobody sees. */
  function keepEditedInSight(): void {
    const paging = screenPagingAtom.get();
    const { activatedScreen } = useEditorStore.getState();
    const drawn = listDrawnScreens(paging);
    const isHidden = ({ guid }: ActivatedScreen) => paging.guids.includes(guid) && !drawn.includes(guid);
    if (activatedScreen && isHidden(activatedScreen)) activateScreenFromList(drawn);
  }

  update();
  keepEditedInSight();
  return stopAll(
    screenPagingAtom.subscribe(keepEditedInSight),
    watchFields(useEditorStore, ['viewScreenList', 'screenListModel', 'activatedScreen'], update),
    activeScreenGuidAtom.subscribe(update),
  );
}

function reveal(paging: ScreenPaging, guid: string): ScreenPaging {
  const { guids } = paging;
  if (!guids.includes(guid) || listDrawnScreens(paging).includes(guid)) return paging;
  return { guids, drawStartIndex: clampStart(guids.indexOf(guid), guids.length), fullscreenGuid: undefined };
}
