import { useEmptyText } from '../../device/hooks/useEmptyText';
import type { MessageId } from '../../foundation/messages/lookup';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The text that replaces an empty list of sources. `sourceText` names their kind. */
export function NoSourceTip({ sourceText }: { sourceText: MessageId }) {
  const name = useFormatMessage()({ id: sourceText });
  const describeEmpty = useEmptyText();
  return <NoSelectionView icon="icon-information-line" message={describeEmpty('input-no-source-tip', { name })} />;
}
