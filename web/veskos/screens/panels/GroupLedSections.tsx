import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { CabinetSettings } from '../led/CabinetSettings';
import { LedCanvasSection } from '../led/LedCanvasSection';

/** What the LED screens of a group have in common with a single wall: the size of their canvases, and their cabinets. */
export function GroupLedSections({ screen }: { screen: ScreenRecord }) {
  const all = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const { normalScreenList } = screen;
  const shares = useMemo(
    () => all.filter(({ guid }) => normalScreenList?.some((member) => member.guid === guid)),
    [all, normalScreenList],
  );
  if (shares.length === 0) return null;
  return (
    <>
      <LedCanvasSection shares={shares} />
      <CabinetSettings shares={shares} />
    </>
  );
}
