import { KitIcon } from '../../../kit/controls/iconFont';
import { useFormatMessage } from '../../messages/lookup';

/** Says why no source is to be seen. */
export function EmptySourceList({ isFiltered }: { isFiltered: boolean }) {
  const formatMessage = useFormatMessage();
  return (
    <p className="input-source-group-list__empty">
      <KitIcon type="deviceList-search" />
      {formatMessage({ id: isFiltered ? 'search-data-empty' : 'source-list-empty' })}
    </p>
  );
}
