import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PLAIN_LOOK, type WallLook } from './diagram/paintWall';
import { WallDiagram } from './diagram/WallDiagram';
import { buildWallScene, findSubScreen, toCabinetKey } from './diagram/wallScene';
import { useWallSources } from './useWallSources';

/** The cabinets of an LED screen on Operate. A click chooses the sub-screen that the brightness control is about. */
export function SubScreenChooser({ guid }: { guid: string }) {
  const formatMessage = useFormatMessage();
  const sources = useWallSources(guid);
  const scene = useMemo(() => buildWallScene(sources), [sources]);
  const chosen = useLedScreenStore(({ selectedSubScreens }) => selectedSubScreens.get(guid));
  const look = useMemo((): WallLook => {
    const covered = sources.shares.flatMap(({ sn, subScreenList }) =>
      subScreenList
        .filter(({ id }) => id === chosen)
        .flatMap(({ cabinetInfo }) => cabinetInfo.map(({ cabinetID }) => toCabinetKey(sn, cabinetID))),
    );
    return { ...PLAIN_LOOK, showsCables: false, showsSizes: false, selection: new Set(covered) };
  }, [sources, chosen]);

  function choose(id: number | undefined): void {
    const others = [...useLedScreenStore.getState().selectedSubScreens].filter(([screen]) => screen !== guid);
    useLedScreenStore.setState({
      selectedSubScreens: new Map(id === undefined || id === chosen ? others : [...others, [guid, id]]),
    });
  }

  return (
    <WallDiagram
      scene={scene}
      look={look}
      label={formatMessage({ id: 'user-mode-sub-screen' })}
      onPick={({ point }) => {
        const area = findSubScreen(scene, point);
        choose(area && Number(area.key.split('&')[1]));
      }}
    />
  );
}
