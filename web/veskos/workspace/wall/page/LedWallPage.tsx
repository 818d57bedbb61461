/*
 * Joins the screen list, the toolbar, the wall view and the attributes into one page and decides
 * which of them show. The open wall comes from a hook and is handed down to the toolbar, the
 * editor, the bottom bar and the side panel, while the kind of view is kept in the LED screen
 * store. The page also owns the end of things: effects close the swift layout and clear the
 * selection when the wall, its device part or the project goes. If no wall is open, an offer to
 * create one takes the place of the view.
 */
import { useEffect, useRef } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { useEmptyText } from '../../../device/hooks/useEmptyText';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { ScreenType } from '../../../foundation/enums/screen';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useEditGuard } from '../../../foundation/ui/editGuard';
import { leaveEdit } from '../../../foundation/ui/leaveEdit';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../../foundation/ui/PanelRadioTabs';
import { CreateScreenDialogHost } from '../../../screens/lifecycle/CreateScreenDialogHost';
import { startCreateScreen } from '../../../screens/lifecycle/saveScreen';
import { ScreenListPane } from '../../../screens/list/ScreenListPane';
import { readOrderedScreens } from '../../../screens/list/screenOrder';
import { selectListedScreen } from '../../../screens/list/selectListedScreen';
import { useSelectedScreenDevices } from '../../../screens/page/useSelectedScreenDevices';
import { useScreenStore } from '../../../screens/stores/screenStore';
import { CorrectionView } from '../correction/CorrectionView';
import type { WallControl } from '../diagram/WallView';
import { closeSwiftLayout, swiftLayoutAtom } from '../edit/swiftLayout';
import { clearWallSelection } from '../edit/wallSelection';
import { useOpenWall } from './useOpenWall';
import { WallAttributes } from './WallAttributes';
import { WallBottom } from './WallBottom';
import { WallEditor } from './WallEditor';
import { WallToolbar } from './WallToolbar';
import './ledWallPage.css';

/**
 * Kept outside the component so that the list pane gets the same array at each render.
 */
const LED_ONLY = [ScreenType.LED];
/**
 * The order matters: the tabs report an index, and 1 stands for the correction view.
 */
const VIEWS = ['common-layout', 'led-fix-device-fix'] as const;

/** The page on which LED walls are laid out and wired, and in its second view corrected. */
export function LedWallPage() {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  // One ref shared by the toolbar and whichever view is shown, so the toolbar can work the wall
  // without knowing which view that is.
  const control = useRef<WallControl>(null);
  const wall = useOpenWall();
  // Both are undefined while no wall is open, and the effects below have to cope with that.
  const { guid, sn } = wall ?? {};
  const sidebarType = useLedScreenStore(({ ledScreenActiveSidebarType }) => ledScreenActiveSidebarType);
  const { setLedScreenActiveSidebarType } = useLedScreenStore.getState();
  const isCorrecting = sidebarType === 'correction';
  const drawn = useAtomValue(swiftLayoutAtom)?.placed ?? [];
  // Leaving is guarded once at least one cabinet has been placed; a layout that was merely started
  // has nothing to lose. The returned question has to be rendered, which happens at the end of the
  // page.
  const question = useEditGuard(drawn.length > 0, closeSwiftLayout);
  const selectedId = useScreenStore((state) => state.selectedId);
  // The chosen wall may be deleted, by this console or by another. Then another one is chosen.
  useEffect(chooseLedScreen, [selectedId]);
  useSelectedScreenDevices();
  // The page opens with the layout of the wall, whatever was shown when it was left.
  useEffect(() => {
    // The cleanup resets the type to undefined, so the choice of view does not outlive the page.
    setLedScreenActiveSidebarType('screen');
    return () => setLedScreenActiveSidebarType(undefined);
  }, [setLedScreenActiveSidebarType]);
  // Without a wall the list is empty, so there is no device to watch.
  useProjectEnd(sn ? [sn] : [], () => {
    closeSwiftLayout();
    clearWallSelection();
  });
  // A choice ends with its wall, and with the device whose part was shown.
  useEffect(
    () => () => {
      // This runs as a cleanup, so it acts when guid or sn changes and when the page is left, but
      // not when the first wall appears on mounting. Cabinet ids belong to a device, so a
      // selection kept for the next wall could point at the wrong cabinets.
      closeSwiftLayout();
      clearWallSelection();
    },
    [guid, sn],
  );

  return (
    <div className="led-wall-page">
      <ScreenListPane types={LED_ONLY} />
      <div className="work-place">
        <WallToolbar wall={wall} control={control}>
          <PanelRadioTabs
            tabArray={VIEWS}
            clickedIndex={isCorrecting ? 1 : 0}
            onClick={(index) =>
              leaveEdit(() => {
                // The layout is closed before the view changes, as the editor in which it is drawn
                // is replaced by the correction view.
                closeSwiftLayout();
                setLedScreenActiveSidebarType(index === 1 ? 'correction' : 'screen');
              })
            }
          />
        </WallToolbar>
        {wall && isCorrecting ? (
          <CorrectionView key={wall.guid} guid={wall.guid} control={control} />
        ) : wall ? (
          <>
            {/* Each wall is fitted into the view anew, and no drag goes on with the cabinets of another. */}
            <WallEditor key={`${wall.guid} ${wall.sn}`} wall={wall} control={control} />
            <WallBottom wall={wall} />
          </>
        ) : (
          <NoSelectionView icon="nav-led-walls" message={describeEmpty('wall-no-screen')}>
            <KitButton type="primary" onClick={() => startCreateScreen('screen', undefined, ScreenType.LED)}>
              {formatMessage({ id: 'screen-led-created' })}
            </KitButton>
          </NoSelectionView>
        )}
      </div>
      {wall && !isCorrecting && <WallAttributes wall={wall} />}
      <CreateScreenDialogHost />
      {question}
    </div>
  );
}

/** Chooses a wall to be shown, if there is one. */
function chooseLedScreen(): void {
  // The store is read when the effect runs, not when the page was rendered, so the check sees the
  // current screen.
  const { currentScreen } = useScreenStore.getState();
  // An LED wall that is already chosen stays chosen. A super screen does not count as one here,
  // even if its type is LED.
  if (currentScreen?.type === ScreenType.LED && !currentScreen.isSuperScreen) return;
  // Takes the first match in the order of the list. If there is none, nothing is chosen.
  const first = readOrderedScreens().find(({ type, isSuperScreen }) => type === ScreenType.LED && !isSuperScreen);
  if (first) selectListedScreen(first.id);
}
