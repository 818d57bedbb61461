import { Tooltip } from 'antd';
import { useMemo } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { isNavItemActive, ROUTES } from '../../foundation/config/routes';
import { currentRouteAtom } from '../../foundation/stores/currentRoute';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ledScreenSection, listProcessorLatencies } from '../settings/ledScreenSettings';
import { topologyModeSection } from '../settings/topologyMode';
import { useMemberShares } from './useMemberShares';

export function LedScreenSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const shares = useMemberShares(screen);
  const { isSuperScreen, snList } = screen;
  const [devices] = useDeviceStoresByKey(snList, DeviceStoreKey.baseInfo);
  const senders = useMemo(() => devices.flatMap(({ data }) => data ?? []), [devices]);
  return (
    <SettingSection section={ledScreenSection} things={shares}>
      <ProcessorLatency frames={listProcessorLatencies(shares)} />
      <SectionRows section={topologyModeSection} things={senders} />
      {!isSuperScreen && !isNavItemActive(currentRouteAtom.get(), ROUTES.ledScreen) && (
        <KitButton data-command="edit-wall" onClick={() => void navigate(ROUTES.ledScreen)}>
          {formatMessage({ id: 'wall-edit' })}
        </KitButton>
      )}
    </SettingSection>
  );
}

/** What low latency is about: how much later than its source the picture leaves the device. */
function ProcessorLatency({ frames }: { frames: readonly number[] }) {
  const formatMessage = useFormatMessage();
  if (frames.length === 0) return null;
  return (
    <Tooltip title={formatMessage({ id: 'led-screen-processor-latency-tip' })} placement="topLeft">
      <div className="fenn-field-row" data-field="processorLatency">
        <span className="fenn-field-label">{formatMessage({ id: 'led-screen-processor-latency' })}</span>
        <output>
          {frames.join(' / ')}
          {formatMessage({ id: 'common-frame-unit' })}
        </output>
      </div>
    </Tooltip>
  );
}
