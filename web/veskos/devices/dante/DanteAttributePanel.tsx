/*
 * Draws the attribute panel of a Dante module with three tabs: basic settings, received channels
 * and transmitted channels. The ports are looked up from the device's list of interfaces and
 * handed to the chosen tab. The basic tab gets both ports, while the channel lists work on the
 * main one.
 */
import { useMemo, useState } from 'react';
import { applyByEnter } from '../../../kit/form/applyByEnter';
import { findDantePorts } from '../../device/connectors/dantePorts';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { AttributePanel } from '../attributes/AttributePanel';
import type { DeviceTreeClick } from '../attributes/deviceClick';
import { NothingChosen } from '../attributes/NothingChosen';
import { DanteBasicTab } from './DanteBasicTab';
import { ReceivedChannels, TransmittedChannels } from './DanteChannelList';
import './dante.css';

/**
 * The order counts: the tab bar speaks in indexes, which are turned into tabs and back through
 * this list.
 */
const TABS = [DeviceAttributeTab.base, DeviceAttributeTab.RX, DeviceAttributeTab.TX] as const;

/** The panel of a Dante module, which sends and receives sound over a network. */
export function DanteAttributePanel({ sn }: DeviceTreeClick['payload']) {
  const formatMessage = useFormatMessage();
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  // The list of interfaces is a dependency, so a report that changes it brings new ports to the
  // open tab.
  const ports = useMemo(() => findDantePorts(sn, interfaces), [sn, interfaces]);
  const [tab, setTab] = useState<(typeof TABS)[number]>(DeviceAttributeTab.base);
  // This return stands after the hooks, because React needs the same hooks in each render, also
  // when the ports appear later.
  if (!ports) return <NothingChosen />;
  return (
    <AttributePanel title={formatMessage({ id: 'dante-attribute-outputAttribute' })}>
      <PanelRadioTabs
        tabArray={TABS}
        clickedIndex={TABS.indexOf(tab)}
        onClick={(index) => setTab(TABS[index] ?? DeviceAttributeTab.base)}
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: The keys are those of the fields in it. */}
      <div className="attribute-sections" onKeyDown={applyByEnter}>
        {tab === DeviceAttributeTab.base && <DanteBasicTab sn={sn} {...ports} />}
        {tab === DeviceAttributeTab.RX && <ReceivedChannels sn={sn} port={ports.main} />}
        {tab === DeviceAttributeTab.TX && <TransmittedChannels sn={sn} port={ports.main} />}
      </div>
    </AttributePanel>
  );
}
