import { useKitMessage } from '../../../kit/config/useKitMessage';
import { readFields } from '../../../kit/form/readFields';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { putScreenResetHdr } from '../../api/endpoints/screenOutput';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { changeFields } from '../../device/settings/changeFields';
import { InterfaceType } from '../../foundation/enums/interface';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getFirstConnector } from '../colour/outputFunctions';
import type { ScreenShare } from '../model/screenSetting';
import {
  colorDepthSection,
  colorGamutSection,
  colorSpaceSection,
  dynamicRangeSection,
  hdrSection,
} from '../settings/screenColour';
import { readScreen } from '../stores/screenStore';
import { mayRecolour } from '../timing/mayInterrupt';
import { useMemberShares } from './useMemberShares';

const readRows = (shares: readonly ScreenShare[]) => [
  ...readFields(colorSpaceSection, shares),
  ...readFields(colorDepthSection, shares),
  ...readFields(dynamicRangeSection, shares),
  ...readFields(hdrSection, shares),
  ...readFields(colorGamutSection, shares),
];

/** Whether nothing of what is offered can be changed now. */
const areAllSupportedOptionsDisabled = (rows: ReturnType<typeof readRows>): boolean =>
  rows.every(({ obstacle }) => obstacle !== undefined);

/** The colours of a screen, with what its dynamic range brings along. */
export function ScreenOutputParamSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const message = useKitMessage();
  const shares = useMemberShares(screen);
  const isStream = getFirstConnector(screen)?.auxiliaryInfo.connectorInfo.type === InterfaceType.Fiber_100G;
  // The state of a device may stand in the way of a change, and its outputs may have colours of their own.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.baseInfo);
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.interfaceList);
  const rows = readRows(shares);
  const isFixed = areAllSupportedOptionsDisabled(rows);
  const obstacle = isFixed ? rows[0]?.obstacle : undefined;

  async function resetHdr(): Promise<void> {
    if (!(await mayRecolour(screen, 'colour-reset-hdr'))) return;
    // The screen may have changed or gone while the operator was asked.
    const current = readScreen(screen.guid);
    if (!current) return;
    const { guid, screenId, sn } = current;
    await changeFields(sn, [DeviceReportTag.screenColorTag], () =>
      putScreenResetHdr([{ screenId }], { sn, screenGuid: guid }),
    );
  }

  const reset = (
    <IconButton
      icon="icon-icon_zhongzhi"
      size="small"
      label={formatMessage({ id: 'colour-reset-hdr' })}
      title={obstacle && message(obstacle)}
      disabled={isFixed}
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
