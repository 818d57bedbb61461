import { Checkbox } from 'antd';
import { Eye, EyeOff } from 'lucide-react';
import { type KeyboardEvent, memo } from 'react';
import { OnOff } from '../../foundation/enums/screen';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { ScreenMarks } from '../../screens/air/ScreenMarks';
import { formatScreenSize } from '../../screens/list/describeScreen';
import { chooseScreens, setScreenChosen } from '../../screens/model/chooseScreens';
import { screenViewStateAtom, setViewScreenList } from '../../screens/model/screenView';
import { ScreenPicture } from './ScreenPicture';

interface ScreenRowProps {
  screen: ScreenRecord;
  chosen: readonly string[];
}

/** Keeps the Delete key from the layers that are selected on the canvas. Whoever is in the list does not mean them. */
function keepDeleteKey(event: KeyboardEvent): void {
  if (event.key === 'Delete') event.preventDefault();
}

/** A screen in the list. A click chooses it alone. The box, or a click with Ctrl or Shift, adds it or lets it go. */
export const ScreenRow = memo(function ScreenRow({ screen, chosen }: ScreenRowProps) {
  const formatMessage = useFormatMessage();
  const { guid, name, normalScreenList: members = [screen] } = screen;
  const own = members.map((member) => member.guid);
  const isChosen = own.length > 0 && own.every((member) => chosen.includes(member));
  const toggle = () => setScreenChosen(guid, !isChosen);
  const hasOwnView = useAtomValue(screenViewStateAtom) === OnOff.off;

  return (
    <li className="screen-row list-row" data-guid={guid} data-chosen={isChosen} onKeyDown={keepDeleteKey}>
      <button
        type="button"
        aria-pressed={isChosen}
        onClick={({ ctrlKey, metaKey, shiftKey }) =>
          ctrlKey || metaKey || shiftKey ? toggle() : chooseScreens([guid])
        }
      >
        <ScreenPicture screen={members[0] ?? screen} />
        <span className="name ellipsis" title={name}>
          {name}
        </span>
        <span className="facts">
          <ScreenMarks screen={screen} />
          <span className="quiet">
            {screen.isSuperScreen
              ? formatMessage({ id: 'operating-member-count' }, { count: members.length })
              : formatScreenSize(screen)}
          </span>
        </span>
      </button>
      {hasOwnView && <ViewButton name={name} guids={own} />}
      <Checkbox aria-label={name} checked={isChosen} onChange={toggle} />
    </li>
  );
});

/** Shows screens on the canvas or hides them there, while the canvas does not follow the choice. */
function ViewButton({ name, guids }: { name: string; guids: readonly string[] }) {
  const formatMessage = useFormatMessage();
  const isShown = useEditorStore(({ viewScreenList }) => guids.every((guid) => viewScreenList.includes(guid)));

  function toggleView(): void {
    const others = useEditorStore.getState().viewScreenList.filter((guid) => !guids.includes(guid));
    setViewScreenList(isShown ? others : [...others, ...guids]);
  }
  return (
    <IconButton
      icon={isShown ? Eye : EyeOff}
      label={formatMessage({ id: 'operating-screen-shown' }, { name })}
      aria-pressed={isShown}
      onClick={toggleView}
    />
  );
}
