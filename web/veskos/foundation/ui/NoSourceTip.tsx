import type { MessageId } from '../messages/lookup';
import { NoSelectionView } from './NoSelectionView';
import { useFormatMessage } from './PageLanguage';

/** The text that replaces an empty list of sources. `sourceText` names their kind. */
export function NoSourceTip({ sourceText }: { sourceText: MessageId }) {
  const formatMessage = useFormatMessage();
  const name = formatMessage({ id: sourceText });
  return (
    <NoSelectionView icon="icon-information-line" message={formatMessage({ id: 'input-no-source-tip' }, { name })} />
  );
}
