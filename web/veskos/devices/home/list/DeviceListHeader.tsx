import { KitIcon } from '../../../../kit/controls/iconFont';
import { KitInput } from '../../../../kit/controls/textInputs';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useIsConnected } from '../condition/useDeviceCondition';
import { IconButton } from '../controls/IconButton';
import { openDialog } from '../dialogs/openDialog';
import { useSearchText } from './searchText';

export function DeviceListHeader({ onToggleExpand }: { onToggleExpand(): void }) {
  const formatMessage = useFormatMessage();
  const count = useDeviceListStore(({ deviceList }) => deviceList.length);
  const hasProject = useProjectDeviceStore(({ project }) => project !== undefined);
  const isConnected = useIsConnected();
  const obstacle = !isConnected ? 'frame-no-connection' : !hasProject ? 'frame-project-none' : undefined;
  return (
    <header>
      <h2>{formatMessage({ id: 'device-list' })}</h2>
      <span className="count quiet">{count || ''}</span>
      <IconButton
        id="add-devices"
        icon="icon-add-line"
        label={formatMessage({ id: 'device-home-add' })}
        title={obstacle && formatMessage({ id: obstacle })}
        disabled={Boolean(obstacle)}
        onClick={() => openDialog({ kind: 'addDevices' })}
      />
      <IconButton
        id="fold-device-list"
        icon="icon-arrow-left-double-line"
        label={formatMessage({ id: 'cabinet-click-retract' })}
        onClick={onToggleExpand}
      />
      <SearchField />
    </header>
  );
}

function SearchField() {
  const placeholder = useFormatMessage()({ id: 'device-list-search-placeholder' });
  const { searchVal, setSearchVal } = useSearchText();
  return (
    <KitInput
      id="device-search"
      className="search"
      prefix={<KitIcon type="deviceList-search" />}
      allowClear={{ clearIcon: <KitIcon type="icon-close-line" /> }}
      aria-label={placeholder}
      placeholder={placeholder}
      spellCheck={false}
      value={searchVal}
      onChange={({ target }) => setSearchVal(target.value)}
    />
  );
}
