/*
 * Lists the screens that can be worked on, ordinary ones first and super screens after them, with
 * a box that chooses all ordinary ones. The order comes from one hook and the records from the
 * editor store, and the two are joined by guid. The rows receive the chosen guids and change the
 * choice themselves through the shared model, so this component keeps no state of its own. An
 * empty list shows either a loading text or a way to the screen page, depending on whether the
 * project has been read.
 */
import { Checkbox } from 'antd';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { hostTaps } from '../../../kit/gestures/hostTaps';
import { useIsProjectRead } from '../../api/stores/useIsProjectRead';
import { ROUTES } from '../../foundation/config/routes';
import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton } from '../../foundation/ui/SidePanel';
import { useEditorStore } from '../../layers/layerEditorStore';
import { useOrderedScreens } from '../../screens/list/useOrderedScreens';
import { chooseScreens, keepChoosableTogether } from '../../screens/model/chooseScreens';
import { ScreenRow } from './ScreenRow';
import './screenChooser.css';

/**
 * Whether a screen can be worked on here. A multiviewer has its own page, and a screen without outputs has no place for
 * a layer.
 */
const isOperable = ({ type }: ScreenRecord) => type !== ScreenType.MVR && type !== ScreenType.null;

/**
 * The list in which the operator chooses screens. The canvas shows the chosen ones, and cut, take, freeze and black act
 * on them.
 */
export function ScreenChooser() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const ordered = useOrderedScreens();
  const isRead = useIsProjectRead();
  const records = useEditorStore(({ screenListModel }) => screenListModel);
  const chosen = useEditorStore(({ screenEditSelectEdit }) => screenEditSelectEdit.selectScreenslist);
  // A map spares a search through all records for each entry of the ordered list.
  const byGuid = new Map(records.map((screen) => [screen.guid, screen]));
  // An id without a record becomes an empty array, which flatMap drops. A list that is ahead of
  // the store therefore leaves no hole.
  const all = ordered.flatMap(({ id }) => byGuid.get(id) ?? []).filter(isOperable);
  const screens = all.filter(({ isSuperScreen }) => !isSuperScreen);
  // Not all screens may be choosable together, so the box is measured against the part that is. If
  // three screens yield two guids here, choosing those two already ticks it; a comparison with all
  // three would leave it unticked.
  const mostAtOnce = keepChoosableTogether(screens.map(({ guid }) => guid));
  // The length is checked first because every() is true for an empty array, which would tick the
  // box with no screens.
  const areAllChosen = screens.length > 0 && mostAtOnce.every((guid) => chosen.includes(guid));

  // An empty group gives nothing. The title appears only when super screens exist, since a single
  // group needs no name to tell it apart.
  const group = (titleId: MessageId, members: readonly ScreenRecord[]) =>
    members.length > 0 && (
      <>
        {screens.length < all.length && <h3 className="group-title">{formatMessage({ id: titleId })}</h3>}
        <ul>
          {members.map((screen) => (
            <ScreenRow key={screen.guid} screen={screen} chosen={chosen} />
          ))}
        </ul>
      </>
    );

  // The box is half ticked as soon as anything is chosen, even a super screen alone. A click on a
  // full tick clears the whole choice, and otherwise all ordinary screens are handed over.
  const tools = (
    <>
      <Checkbox
        checked={areAllChosen}
        indeterminate={!areAllChosen && chosen.length > 0}
        disabled={screens.length === 0}
        onChange={() => chooseScreens(areAllChosen ? [] : screens.map(({ guid }) => guid))}
      >
        {formatMessage({ id: 'operating-all-screens' })}
      </Checkbox>
      <FoldButton />
    </>
  );
  // The note counts ordinary screens only and stays blank at zero.
  return (
    <PanelSection
      className="screen-chooser"
      title={formatMessage({ id: 'screen-list' })}
      note={screens.length || ''}
      tools={tools}
    >
      <div ref={hostTaps} className="rows">
        {group('screen-list', screens)}
        {group(
          'operating-screen-groups',
          all.filter(({ isSuperScreen }) => isSuperScreen),
        )}
        {all.length === 0 && !isRead && <p className="no-rows">{formatMessage({ id: 'device-home-loading' })}</p>}
        {all.length === 0 && isRead && (
          <div className="no-rows">
            <p>{formatMessage({ id: 'operating-no-screens' })}</p>
            <KitButton onClick={() => navigate(ROUTES.screen, { replace: true })}>
              {formatMessage({ id: 'common-nav-twoinone-adjustBoard' })}
            </KitButton>
          </div>
        )}
      </div>
    </PanelSection>
  );
}
