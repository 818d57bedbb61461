import { Tooltip } from 'antd';
import { Layers } from 'lucide-react';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { CardResources } from '../scene/canvasScene';

/** The layer places of a window. One full card is enough to refuse a layer, so that is what it warns of. */
export function ResourceDisplay({ cards }: { cards: readonly CardResources[] }) {
  const formatMessage = useFormatMessage();
  if (cards.length === 0) return null;
  const title = formatMessage({ id: 'common-screen-resource-show' });
  const sum = (field: 'usedCount' | 'totalCount') => cards.reduce((total, card) => total + card[field], 0);
  const count = `${sum('usedCount')}/${sum('totalCount')}`;
  const sayMain = (count: number | undefined) =>
    count === undefined ? '' : ` (${formatMessage({ id: 'layer-places-main' }, { count })})`;
  const lines = cards.map(
    ({ name, usedCount, totalCount, mainUsedCount }) => `${name}: ${usedCount}/${totalCount}${sayMain(mainUsedCount)}`,
  );
  const isFull = cards.some(({ usedCount, totalCount }) => usedCount >= totalCount);
  return (
    <Tooltip
      title={<div style={{ whiteSpace: 'pre-line' }}>{[title, ...lines].join('\n')}</div>}
      trigger={['hover', 'focus']}
    >
      <button type="button" className="resources" aria-label={`${title} ${count}`} data-full={isFull}>
        <Layers size={13} aria-hidden />
        {count}
      </button>
    </Tooltip>
  );
}
