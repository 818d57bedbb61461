import { Tooltip } from 'antd';
import { Layers } from 'lucide-react';
import { Fragment } from 'react';
import { screenUsesBorrowedVpu } from '../../../device/cards/borrowedVpu';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import { findScreenByGuid } from '../../../device/screenRules/screenLookup';
import { colon } from '../../../foundation/messages/colon';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useScreenStore } from '../../../screens/stores/screenStore';
import type { CardResources } from '../scene/canvasScene';

/** Says whether some of the layer places of a screen are lent by a card that has no part in it. */
function useBorrowsVpu(guid: string): boolean {
  const screen = useScreenStore(({ allScreen }) => findScreenByGuid(guid, allScreen));
  const [loans] = useDeviceStoresByKey(screen?.snList ?? [], DeviceStoreKey.vpu);
  return loans.some(({ data }) => data?.relations.length) && screen !== undefined && screenUsesBorrowedVpu(screen);
}

/**
 * The layer places of a window, and how many are in use. It warns as soon as one card is full, since that is enough to
 * refuse a layer.
 */
export function ResourceDisplay({ guid, cards }: { guid: string; cards: readonly CardResources[] }) {
  const formatMessage = useFormatMessage();
  const isBorrowing = useBorrowsVpu(guid);
  if (cards.length === 0) return null;
  const title = formatMessage({ id: 'common-screen-resource-show' });
  const sum = (field: 'usedCount' | 'totalCount') => cards.reduce((total, card) => total + card[field], 0);
  const count = `${sum('usedCount')}/${sum('totalCount')}`;
  const sayMain = (count: number | undefined) =>
    count === undefined ? '' : `(${formatMessage({ id: 'layer-places-main' }, { count })})`;
  const lines = cards.map(({ name, usedCount, totalCount, mainUsedCount, capacity }) =>
    [`${name}${colon()}${usedCount}/${totalCount}`, capacity, sayMain(mainUsedCount)].filter(Boolean).join(' '),
  );
  if (isBorrowing) lines.push(formatMessage({ id: 'vpu-screen-borrows' }));
  const tags = [cards[0]?.capacity ?? '', isBorrowing ? 'VPU' : ''].filter(Boolean);
  const isFull = cards.some(({ usedCount, totalCount }) => usedCount >= totalCount);
  return (
    <Tooltip
      title={<div style={{ whiteSpace: 'pre-line' }}>{[title, ...lines].join('\n')}</div>}
      trigger={['hover', 'focus']}
    >
      <button type="button" className="resources" aria-label={[title, count, ...tags].join(' ')} data-full={isFull}>
        <Layers size={13} aria-hidden />
        {count}
        {tags.map((tag) => (
          <Fragment key={tag}>
            {' '}
            <abbr className="tag">{tag}</abbr>
          </Fragment>
        ))}
      </button>
    </Tooltip>
  );
}
