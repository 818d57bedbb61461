import { Checkbox } from 'antd';
import { memo, useRef } from 'react';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useInView } from '../../foundation/ui/useInView';
import { SceneThumbnail } from '../../layers/SceneThumbnail';
import { useScreenLayers } from '../../layers/screenLayers';
import { ScreenMarks } from '../../screens/air/ScreenMarks';
import { chooseScreens, setScreenChosen } from '../../screens/model/chooseScreens';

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
        <Programme screen={members[0] ?? screen} />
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

/** It follows the layers only while the row is in view: a large project has more rows than the list can show. */
function Programme({ screen: { guid, mosaic, ftb } }: { screen: ScreenRecord }) {
  const picture = useRef<HTMLSpanElement>(null);
  const isInView = useInView(picture);
  const layers = getScreenLayers(guid, useScreenLayers(guid, isInView), [RegionFlag.PGM]);
  return (
    <span className="picture" ref={picture}>
      <SceneThumbnail screen={mosaic.window} layers={ftb.enable === OnOff.on ? [] : layers} />
    </span>
  );
}
