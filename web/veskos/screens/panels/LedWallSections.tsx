import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { CabinetSettings } from '../led/CabinetSettings';
import { LedCanvasSection } from '../led/LedCanvasSection';

/**
 * The canvases and the cabinets of an LED screen, or of all LED screens of a group. Their places are changed elsewhere.
 */
export function LedWallSections({ screen }: { screen: ScreenRecord }) {
  const all = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const { guid, isSuperScreen, normalScreenList } = screen;
  const shares = useMemo(() => {
    const guids = isSuperScreen ? normalScreenList?.map((member) => member.guid) : [guid];
    return all.filter((share) => guids?.includes(share.guid));
  }, [all, guid, isSuperScreen, normalScreenList]);
  if (shares.length === 0) return null;
  return (
    <>
      <LedCanvasSection shares={shares} />
      <CabinetSettings shares={shares} />
    </>
  );
}
