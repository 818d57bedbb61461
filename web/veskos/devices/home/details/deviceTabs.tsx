import type { ComponentType } from 'react';
import type { Description } from '../../../device/utils/xml/readers';
import { ROUTES } from '../../../foundation/config/routes';
import { DeviceSeriesType } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceRecord } from '../../../foundation/types/device';
import { InterfaceCardTab } from '../../interfaceCards/InterfaceCard';
import { InterfaceCards } from '../../interfaceCards/InterfaceCards';
import { NetPortList } from '../../outputs/NetPortList';
import { RearPanel } from '../../rearPanel/RearPanel';
import { hasCardPanel } from '../../rearPanel/useDevicePanelConfig';
import { DeviceSettings } from '../../settings/DeviceSettings';
import { VpuSettings } from '../../vpu/VpuSettings';
import { Overview } from './Overview';

export interface DeviceTab {
  /** The address of the tab below the device page. The first tab has none of its own. */
  path: string;
  titleId: MessageId;
  Content: ComponentType<{ sn: string }>;
  /** Set for a tab whose clicks open settings in the attribute area, which stands beside it for devices with cards. */
  hasAttributes?: true;
  /** Whether a device has the tab. Without this function every device has it. */
  isOffered?(device: Partial<DeviceRecord>, description: Description): boolean;
}

/** Whether a device has cards. The small device has none, as it is a control desk. */
export const hasCards = ({ seriesType }: Partial<DeviceRecord>) => seriesType !== DeviceSeriesType.OrlanMini;

/** The tabs of the device page, in their order. */
export const DEVICE_TABS: readonly [DeviceTab, ...DeviceTab[]] = [
  { path: '', titleId: 'device-home-overview', Content: Overview, hasAttributes: true },
  {
    path: 'panel',
    titleId: 'device-home-rear-panel',
    hasAttributes: true,
    Content: RearPanel,
    isOffered: ({ modelId }) => hasCardPanel(modelId),
  },
  {
    path: InterfaceCardTab.Input,
    titleId: 'device-home-inputs',
    hasAttributes: true,
    Content: ({ sn }) => <InterfaceCards sn={sn} tab={InterfaceCardTab.Input} />,
    isOffered: hasCards,
  },
  {
    path: InterfaceCardTab.Output,
    titleId: 'device-home-outputs',
    hasAttributes: true,
    Content: ({ sn }) => (
      <>
        <InterfaceCards sn={sn} tab={InterfaceCardTab.Output} />
        <NetPortList sn={sn} />
      </>
    ),
    isOffered: hasCards,
  },
  { path: 'general', titleId: 'common-menu-setting', Content: DeviceSettings },
  {
    path: 'vpu',
    titleId: 'vpu-title',
    Content: VpuSettings,
    isOffered: (_, description) => description?.supports('Features.Device.VPU') ?? false,
  },
];

export const toTabRoute = ({ path }: DeviceTab) => (path ? `${ROUTES.device}/${path}` : ROUTES.device);
