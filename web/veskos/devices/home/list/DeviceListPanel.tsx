import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { SidePanel } from '../../../foundation/ui/SidePanel';
import { DeviceListSection } from './DeviceListSection';
import { SearchTextProvider } from './searchText';
import './deviceList.css';

export function DeviceListPanel() {
  return (
    <SidePanel name="device-list" side="left" label={useFormatMessage()({ id: 'device-list' })}>
      <SearchTextProvider>
        <DeviceListSection />
      </SearchTextProvider>
    </SidePanel>
  );
}
