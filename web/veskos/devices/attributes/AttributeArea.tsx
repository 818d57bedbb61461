import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SidePanel } from '../../foundation/ui/SidePanel';
import { SourceBackupPanel } from '../sourceBackup/SourceBackupPanel';
import { ATTRIBUTE_PANELS } from './attributePanels';
import { lastDeviceClickAtom } from './deviceClick';
import { InterfacePanel } from './InterfacePanel';
import { NothingChosen } from './NothingChosen';
import './attributeArea.css';

/** The area with the settings of what was clicked last on this device. */
export function AttributeArea({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const last = useAtomValue(lastDeviceClickAtom);
  const click = last?.payload.sn === sn ? last : undefined;
  // Some connectors have settings of their own kind. If there is no panel for these, the panel of all connectors is
  // shown.
  const Usual = click?.payload.interfaceId === undefined ? undefined : InterfacePanel;
  const Panel = (click && ATTRIBUTE_PANELS[click.type]) ?? Usual;
  const { slotId, modelId, interfaceId } = click?.payload ?? {};
  const title = formatMessage({ id: 'device-attributes' });
  return (
    <SidePanel name="device-attributes" side="right" label={title} opensFor={click}>
      {click && Panel ? (
        // The key begins the panel anew, so that nothing typed for one thing is sent to the next.
        <Panel key={`${sn} ${click.type} ${slotId} ${modelId} ${interfaceId}`} {...click.payload} />
      ) : (
        <DeviceAttributes sn={sn} />
      )}
    </SidePanel>
  );
}

/** The settings that are there while nothing is clicked. */
function DeviceAttributes({ sn }: { sn: string }) {
  const hasBackups = useDeviceValue(sn, DeviceStoreKey.xml, (description) => description?.supports('SourceBackup'));
  return hasBackups ? <SourceBackupPanel key={sn} sn={sn} /> : <NothingChosen />;
}
