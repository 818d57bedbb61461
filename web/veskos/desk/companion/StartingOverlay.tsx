import type { MessageId } from '../../foundation/messages/lookup';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The cover over the place of a plug-in's page until that is there. */
export function StartingOverlay({ messageId = 'plug-in-starting-loading' }: { messageId?: MessageId }) {
  const formatMessage = useFormatMessage();
  return (
    <div className="starting-overlay" role="status">
      <NoSelectionView icon="icon-loader-4-line" message={formatMessage({ id: messageId })} />
    </div>
  );
}
