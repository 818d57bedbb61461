import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The notice in the place of a list that could not be read, which must not pass for an empty one. */
export function ReadingFailure({ failure, onRetry }: { failure: Failure; onRetry(): void }) {
  return (
    <NoSelectionView icon="icon-Warning1" message={describeRefusal(failure)}>
      <KitButton onClick={onRetry}>{useFormatMessage()({ id: 'cabinet-get-setting-err-retry' })}</KitButton>
    </NoSelectionView>
  );
}
