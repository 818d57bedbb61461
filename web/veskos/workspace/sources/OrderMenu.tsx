import { ArrowDownWideNarrow, Funnel } from 'lucide-react';
import type { MessageId } from '../../foundation/messages/lookup';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { setInputListMode, useInputSourceStore } from '../../inputs/sources/inputSourceStore';
import { InputListMode } from '../../inputs/sources/sortInputInterfaces';

const LABELS: Record<InputListMode, MessageId> = {
  [InputListMode.SLOT]: 'input-source-slot-sort',
  [InputListMode.SIGNAL]: 'input-source-online-sort',
  [InputListMode.ONLYSIGNAL]: 'source-show-signal',
};

/** The menu that says in which order inputs are listed, and which are hidden. Its button shows when some are. */
export function OrderMenu() {
  const formatMessage = useFormatMessage();
  const chosen = useInputSourceStore(({ mode }) => mode);
  const hides = chosen === InputListMode.ONLYSIGNAL;
  const items = Object.values(InputListMode).map((mode) => ({
    key: mode,
    label: formatMessage({ id: LABELS[mode] }),
    onClick: () => setInputListMode(mode),
  }));
  return (
    <PopupMenu items={items} selectedKeys={[chosen]} placement="bottomRight">
      <IconButton
        className={hides ? 'hides' : undefined}
        icon={hides ? Funnel : ArrowDownWideNarrow}
        label={formatMessage({ id: 'input-source-sort' })}
        title={formatMessage({ id: LABELS[chosen] })}
      />
    </PopupMenu>
  );
}
