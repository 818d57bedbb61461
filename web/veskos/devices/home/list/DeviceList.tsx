import { type CSSProperties, useDeferredValue } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { SearchContext } from '../../../foundation/ui/SearchedText';
import { DeviceListItem } from './DeviceListItem';
import { useSearchText } from './searchText';
import { useProjectSnList } from './useProjectSnList';

const ROW_PX = 80;

export function DeviceList() {
  const formatMessage = useFormatMessage();
  // The list follows the typed text a little later, so that each letter shows at once.
  const keyword = useDeferredValue(useSearchText().searchVal.trim());
  const snList = useProjectSnList(keyword);
  const hasDevices = useDeviceListStore(({ deviceList }) => deviceList.length > 0);

  if (snList.length === 0) {
    const id = hasDevices ? 'device-home-no-hits' : 'no-devices';
    return <p className="no-rows">{formatMessage({ id }, { text: keyword })}</p>;
  }
  return (
    <SearchContext value={keyword}>
      <Virtuoso
        className="rows"
        style={{ '--row-height': `${ROW_PX}px` } as CSSProperties}
        tabIndex={-1}
        data={snList}
        fixedItemHeight={ROW_PX}
        // Rows beyond the view are drawn too, so that the Tab key finds the next one.
        increaseViewportBy={ROW_PX * 2}
        computeItemKey={(_, sn) => sn}
        itemContent={(_, sn) => <DeviceListItem sn={sn} />}
      />
    </SearchContext>
  );
}
