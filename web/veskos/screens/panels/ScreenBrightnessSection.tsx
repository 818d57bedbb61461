import { Tooltip } from 'antd';
import { useState } from 'react';
import { CustomSwitch } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { getBrightnessDriveState } from '../../device/cabinets/brightnessOverdrive';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { OnOff } from '../../foundation/enums/screen';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { BrightnessControls, useScreenCabinets } from '../brightness/BrightnessControls';
import { setBrightnessOverdrive } from '../brightness/setBrightnessOverdrive';
import { dimScreens, getBrightnessToolbarState } from '../settings/screenBrightness';
import { useMemberShares } from './useMemberShares';

/** The brightness of an LED screen, with the reserve that a correction has left in its cabinets. */
export function ScreenBrightnessSection({ screen }: { screen: ScreenRecord }) {
  const shares = useMemberShares(screen);
  return (
    <FoldingSection titleId="brightness">
      <BrightnessControls screen={screen} dimmed={shares} apply={(choice) => dimScreens(shares, choice)} />
      <OverdriveRow screen={screen} />
    </FoldingSection>
  );
}

function OverdriveRow({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const cabinets = useScreenCabinets(screen);
  const [isBusy, setBusy] = useState(false);
  // An obstacle may lie in the connection.
  useAtomValue(serviceConnectionAtom);
  const drive = getBrightnessDriveState(cabinets);
  if (!drive.brightnessDriveBtnVisible) return null;

  const { brightnessOverdriveEnable, isOpenHDR } = getBrightnessToolbarState(cabinets, screen);
  const obstacle =
    findDeviceObstacle('setting', ...screen.snList) ??
    (isOpenHDR ? 'screen-brightness-hdr' : undefined) ??
    (drive.disabled ? drive.brightnessDriveDisabledTip : undefined);
  const label = formatMessage({ id: 'led-screen-light-drive' });

  async function choose(isOn: boolean): Promise<void> {
    setBusy(true);
    await setBrightnessOverdrive(screen, isOn ? OnOff.on : OnOff.off).finally(() => setBusy(false));
  }

  return (
    <Tooltip title={obstacle && formatMessage({ id: obstacle })} placement="topLeft">
      <div className="fenn-field-row" data-kind="switch" data-field="brightnessOverdrive">
        <span className="fenn-field-label">{label}</span>
        <CustomSwitch
          size="small"
          aria-label={label}
          checked={Boolean(brightnessOverdriveEnable)}
          mixed={drive.mix}
          disabled={isBusy || obstacle !== undefined}
          onChange={(isOn) => void choose(Boolean(isOn))}
        />
      </div>
    </Tooltip>
  );
}
