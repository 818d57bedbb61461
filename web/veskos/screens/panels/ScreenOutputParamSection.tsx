import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { putScreenResetHdr } from '../../api/endpoints/screenOutput';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { InterfaceType } from '../../foundation/enums/interface';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getFirstConnector } from '../colour/outputFunctions';
import {
  colorDepthSection,
  colorGamutSection,
  colorSpaceSection,
  dynamicRangeSection,
  hdrSection,
} from '../settings/screenColour';
import { useMemberShares } from './useMemberShares';

/** The colours of a screen, with what its dynamic range brings along. */
export function ScreenOutputParamSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const shares = useMemberShares(screen);
  const isStream = getFirstConnector(screen)?.auxiliaryInfo.connectorInfo.type === InterfaceType.Fiber_100G;
  const obstacle = screen.snList.map(findDeviceObstacle).find(Boolean);

  async function resetHdr(): Promise<void> {
    const { guid, screenId, sn } = screen;
    const reply = await putScreenResetHdr([{ screenId }], guid, { sn });
    if (!isSuccess(reply)) tellRefusal(sn, reply);
  }

  const reset = (
    <IconButton
      icon="icon-icon_zhongzhi"
      size="small"
      label={formatMessage({ id: 'colour-reset-hdr' })}
      title={obstacle && formatMessage({ id: obstacle })}
      disabled={obstacle !== undefined}
      onClick={() => void resetHdr()}
    />
  );
  return (
    <FoldingSection titleId={isStream ? 'st2110.settings.title' : 'screen-attr-output-param-setting'} tools={reset}>
      <SectionRows section={colorSpaceSection} things={shares} />
      <SectionRows section={colorDepthSection} things={shares} />
      <SectionRows section={dynamicRangeSection} things={shares} />
      <SectionRows section={hdrSection} things={shares} />
      <SectionRows section={colorGamutSection} things={shares} />
    </FoldingSection>
  );
}
