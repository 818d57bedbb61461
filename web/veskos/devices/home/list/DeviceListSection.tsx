import { SearchInput } from '../../../../kit/controls/textInputs';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { linkGroupingAtom } from '../../../device/link/linkGrouping';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelSection } from '../../../foundation/ui/PanelSection';
import { FoldButton } from '../../../foundation/ui/SidePanel';
import { useIsConnected } from '../condition/useDeviceCondition';
import { openDialog } from '../dialogs/openDialog';
import { DeviceList } from './DeviceList';
import { LinkGroupingTools } from './LinkGroupingTools';
import { useSearchText } from './searchText';

export function DeviceListSection() {
  const formatMessage = useFormatMessage();
  const count = useDeviceListStore(({ deviceList }) => deviceList.length);
  const hasProject = useProjectDeviceStore(({ project }) => project !== undefined);
  const isConnected = useIsConnected();
  const obstacle = !isConnected ? 'frame-no-connection' : !hasProject ? 'frame-project-none' : undefined;
  const { searchVal, setSearchVal } = useSearchText();
  const isGrouping = useAtomValue(linkGroupingAtom) !== undefined;
  const tools = (
    <>
      {!isGrouping && (
        <>
          <IconButton
            id="add-devices"
            icon="icon-add-line"
            label={formatMessage({ id: 'device-home-add' })}
            title={obstacle && formatMessage({ id: obstacle })}
            disabled={Boolean(obstacle)}
            onClick={() => openDialog({ kind: 'addDevices' })}
          />
          {window.desktopBridge && (
            <IconButton
              id="add-virtual-device"
              icon="icon-shebeiicon"
              label={formatMessage({ id: 'engineer-add-vis-device' })}
              title={obstacle && formatMessage({ id: obstacle })}
              disabled={Boolean(obstacle)}
              onClick={() => openDialog({ kind: 'addVirtualDevice' })}
            />
          )}
        </>
      )}
      <LinkGroupingTools />
      <FoldButton />
    </>
  );
  return (
    <PanelSection
      className="device-section"
      title={formatMessage({ id: 'device-list' })}
      note={count || ''}
      tools={tools}
    >
      <SearchInput
        id="device-search"
        placeholder={formatMessage({ id: 'device-list-search-placeholder' })}
        value={searchVal}
        onChange={setSearchVal}
      />
      <DeviceList />
    </PanelSection>
  );
}
