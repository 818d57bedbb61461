import { Component, type ReactNode } from 'react';
import { KitButton } from '../../kit/controls/buttonAndCollapse';
import { logger } from '../foundation/logging/logger';
import { formatMessage } from '../foundation/messages/lookup';
import { NoSelectionView } from '../foundation/ui/NoSelectionView';

/** A view that fails, say on a record of an unknown form, must not take the rest of the console with it. */
export class ViewGuard extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  static getDerivedStateFromError = () => ({ hasFailed: true });

  override state = { hasFailed: false };

  override componentDidCatch(error: unknown): void {
    logger.error('[ViewGuard] a view could not be drawn', error);
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <NoSelectionView icon="icon-Warning1" message={formatMessage({ id: 'frame-view-failed' })}>
        <KitButton onClick={() => this.setState({ hasFailed: false })}>
          {formatMessage({ id: 'cabinet-get-setting-err-retry' })}
        </KitButton>
      </NoSelectionView>
    );
  }
}
