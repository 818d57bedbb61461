import { Checkbox } from 'antd';
import { memo } from 'react';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ScreenMarks } from '../../screens/air/ScreenMarks';
import { chooseScreens, setScreenChosen } from '../../screens/model/chooseScreens';
import { ScreenPicture } from './ScreenPicture';

interface ScreenRowProps {
  screen: ScreenRecord;
  chosen: readonly string[];
}

/** A click chooses this screen alone. The box, or a click with Ctrl or Shift, adds it or lets it go. */
export const ScreenRow = memo(function ScreenRow({ screen, chosen }: ScreenRowProps) {
  const formatMessage = useFormatMessage();
  const { guid, general, mosaic, normalScreenList: members = [screen] } = screen;
  const name = screen.isSuperScreen ? screen.name : general.name;
  const own = members.map((member) => member.guid);
  const isChosen = own.length > 0 && own.every((member) => chosen.includes(member));
  const toggle = () => setScreenChosen(guid, !isChosen);

  return (
    <li className="screen-row list-row" data-guid={guid} data-chosen={isChosen}>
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
          <span className="quiet ellipsis">
            {screen.isSuperScreen
              ? formatMessage({ id: 'operating-member-count' }, { count: members.length })
              : `${mosaic.window.width} × ${mosaic.window.height}`}
          </span>
          <ScreenMarks screen={screen} />
        </span>
      </button>
      <Checkbox aria-label={name} checked={isChosen} onChange={toggle} />
    </li>
  );
});
