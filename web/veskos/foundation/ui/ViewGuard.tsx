import { Component, type ReactNode } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { logger } from '../logging/logger';
import { formatMessage } from '../messages/lookup';
import { NoSelectionView } from './NoSelectionView';

interface ViewGuardProps {
  children: ReactNode;
  /** Whether nothing is shown when the view fails. This is for views without a place of their own on the page. */
  isHidden?: boolean;
}

/** Catches the errors of a view, such as after a malformed record, so that the rest of the console keeps working. */
export class ViewGuard extends Component<ViewGuardProps, { hasFailed: boolean }> {
  static getDerivedStateFromError = () => ({ hasFailed: true });

  override state = { hasFailed: false };

  override componentDidCatch(error: unknown): void {
    logger.error('[ViewGuard] a view could not be drawn', error);
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    if (this.props.isHidden) return null;
    return (
      <NoSelectionView icon="icon-Warning1" message={formatMessage({ id: 'frame-view-failed' })}>
        <KitButton onClick={() => this.setState({ hasFailed: false })}>
          {formatMessage({ id: 'cabinet-get-setting-err-retry' })}
        </KitButton>
      </NoSelectionView>
    );
  }
}
