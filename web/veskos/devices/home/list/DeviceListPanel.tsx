import { useState } from 'react';
import { pageStorage } from '../../../foundation/storage/pageStorage';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { IconButton } from '../controls/IconButton';
import { DeviceList } from './DeviceList';
import { DeviceListHeader } from './DeviceListHeader';
import { SearchTextProvider } from './searchText';
import './deviceList.css';

const EXPANDED_KEY = 'device-list-expanded';

export function DeviceListPanel() {
  const formatMessage = useFormatMessage();
  const [isExpanded, setExpanded] = useState(() => pageStorage.getItem(EXPANDED_KEY) !== 'false');

  function toggle(): void {
    pageStorage.setItem(EXPANDED_KEY, String(!isExpanded));
    setExpanded(!isExpanded);
  }

  return (
    <aside className="device-list" data-expanded={isExpanded} aria-label={formatMessage({ id: 'device-list' })}>
      {isExpanded ? (
        <SearchTextProvider>
          <DeviceListHeader onToggleExpand={toggle} />
          <DeviceList />
        </SearchTextProvider>
      ) : (
        <IconButton
          id="unfold-device-list"
          icon="icon-arrow-right-double-line"
          label={formatMessage({ id: 'device-home-expand' })}
          onClick={toggle}
        />
      )}
    </aside>
  );
}
