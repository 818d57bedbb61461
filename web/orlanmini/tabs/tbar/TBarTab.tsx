/*
 * Lets the operator calibrate the one lever of a small desk, or shows only the obstacle when there
 * is one. `getLeverKey` decides both the title and the lever that is checked. `DeskLever` builds
 * the lever list and its driver once, passes both to the wizard, and notes the wizard's handle for
 * as long as a check runs.
 */
import { useEffect, useRef, useState } from 'react';
import { BarCalibrationWizard, type CalibrationHandle } from '../../../kit/calibration/BarCalibrationWizard';
import { noteLeverCheck } from '../../../veskos/device/levers/leverCheck';
import { buildSliderCheckList, SliderKey } from '../../../veskos/device/levers/sliders';
import { getLeverKey } from '../../link/deskLevers';
import { useFormatMessage } from '../../messages/lookup';
import type { DeskTabProps } from '../deskTab';
import { openDeskLevers } from './openDeskLevers';
import '../deskSections.css';

/** The tab in which the lever of the small desk is calibrated. */
export function TBarTab({ desk, obstacle }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  // An obstacle that comes up during a calibration unmounts the wizard too.
  if (obstacle) return <p className="quiet">{formatMessage({ id: obstacle })}</p>;
  const isFader = getLeverKey(desk) !== SliderKey.sider0;
  const titleId = isFader ? 'mini-setting-fader-calibration-title' : 'mini-setting-tbar-calibration-title';
  return (
    <>
      <header className="desk-sections">
        <h2>{formatMessage({ id: titleId })}</h2>
      </header>
      <DeskLever key={desk.fadeLever} desk={desk} />
    </>
  );
}

function DeskLever({ desk }: Pick<DeskTabProps, 'desk'>) {
  // State keeps the first result, so a later render does not replace the levers under a running
  // check. A change of `desk.fadeLever` changes the `key` in `TBarTab`, which mounts all this
  // anew.
  const [levers] = useState(() => buildSliderCheckList(true).filter(({ key }) => key === getLeverKey(desk)));
  const [driven] = useState(() => openDeskLevers(desk, levers));
  const view = useRef<CalibrationHandle>(null);
  // Takes back the noted check on unmounting, so that no handle of a wizard that has gone stays
  // behind.
  useEffect(() => () => noteLeverCheck(undefined), []);
  return (
    <BarCalibrationWizard
      ref={view}
      desk={driven}
      levers={levers}
      onCheckStateChange={(isChecking) => noteLeverCheck(isChecking ? { view: view.current } : undefined)}
    />
  );
}
