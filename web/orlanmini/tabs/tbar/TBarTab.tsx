import { useState } from 'react';
import { BarCalibrationWizard } from '../../../kit/calibration/BarCalibrationWizard';
import { buildSliderCheckList } from '../../../veskos/device/levers/sliders';
import { getLeverKey } from '../../link/deskLevers';
import { useFormatMessage } from '../../messages/lookup';
import type { DeskTabProps } from '../deskTab';
import { openDeskLever } from './openDeskLever';

/** Calibrates the lever of the small desk. */
export function TBarTab({ desk, obstacle }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  if (obstacle) return <p className="quiet">{formatMessage({ id: obstacle })}</p>;
  return <DeskLever key={desk.fadeLever} desk={desk} />;
}

function DeskLever({ desk }: Pick<DeskTabProps, 'desk'>) {
  const [levers] = useState(() => buildSliderCheckList(true).filter(({ key }) => key === getLeverKey(desk)));
  const [driven] = useState(() => levers.map((lever) => openDeskLever(desk, lever))[0]);
  return driven && <BarCalibrationWizard desk={driven} levers={levers} />;
}
