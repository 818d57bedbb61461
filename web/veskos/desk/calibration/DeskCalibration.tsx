/*
 * Shows the calibration wizard for the levers of the current console, or a hint when an orlanmini
 * console has no real device chosen. The console type and serial number come from the config store
 * and form the key of the inner component, so a change of either mounts it afresh. While a check
 * runs, the wizard's handle is shared through noteLeverCheck.
 */
import { useEffect, useRef, useState } from 'react';
import { BarCalibrationWizard, type CalibrationHandle } from '../../../kit/calibration/BarCalibrationWizard';
import { noteLeverCheck } from '../../device/levers/leverCheck';
import { buildSliderCheckList } from '../../device/levers/sliders';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { openLevers } from './openLevers';
import './deskCalibration.css';

/** The view that calibrates the levers of the desk that the page shows. */
export function DeskCalibration() {
  const formatMessage = useFormatMessage();
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore();
  const miniSn = consoleType === ConsoleType.orlanmini ? orlanminiSelectedSn : undefined;
  // Other consoles have no miniSn either, so the type is tested first; otherwise they would get
  // the hint too.
  const isNowhere = consoleType === ConsoleType.orlanmini && (!miniSn || miniSn === VIRTUAL_ORLANMINI_DEVICE.sn);
  return (
    <div className="desk-calibration">
      {isNowhere ? (
        <p className="quiet">{formatMessage({ id: 'select-device-tip' })}</p>
      ) : (
        <Levers key={`${consoleType} ${miniSn}`} consoleType={consoleType} miniSn={miniSn} />
      )}
    </div>
  );
}

function Levers({ consoleType, miniSn }: { consoleType: ConsoleType | undefined; miniSn: string | undefined }) {
  // The initialisers run at mount only, so levers and desk keep their identity across renders and
  // rely on the parent's key to be renewed.
  const [levers] = useState(() => buildSliderCheckList(consoleType !== ConsoleType.skelda));
  const [desk] = useState(() => openLevers(levers, consoleType, miniSn));
  const view = useRef<CalibrationHandle>(null);
  // Withdraws the note on unmount, as a check may still be running then.
  useEffect(() => () => noteLeverCheck(undefined), []);
  return (
    <BarCalibrationWizard
      ref={view}
      desk={desk}
      levers={levers}
      onCheckStateChange={(isChecking) => noteLeverCheck(isChecking ? { view: view.current } : undefined)}
    />
  );
}
