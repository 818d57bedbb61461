/*
 * Draws a search field and two icon buttons purely from the values its owner passes in, and keeps
 * no state of its own. An action only calls a callback, so the text, the pressed look and the
 * icons change once the owner renders again with new props. The component is memoized, but an
 * owner that passes a new function in each render, as an inline arrow does, has it drawn again
 * each time.
 */
import { memo } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { SearchInput } from '../../../kit/controls/textInputs';
import { useFormatMessage } from '../../messages/lookup';
import { SourceDisplay } from '../model/records';
import { TipButton } from './TipButton';

/** The ids by which tests find the buttons. */
interface TesterIds {
  search?: string;
  /**
   * Unlike the search field and the icons, this button has no fallback id, and neither has the
   * display button.
   */
  filter?: string;
  filterIcon?: string;
  display?: string;
  displayCardIcon?: string;
  displayListIcon?: string;
}

export interface SourceListViewToolbarProps {
  searchValue: string;
  /**
   * Handed straight to the field. Nothing here waits for a pause in typing, so an owner with a
   * long list has to do that itself.
   */
  onSearchChange(text: string): void;
  /** Whether only sources with a signal are shown. */
  signalFilterActive: boolean;
  /**
   * Carries no value: the owner works out the next state from the one it holds. The same goes for
   * the display toggle.
   */
  onSignalFilterToggle(): void;
  sourceDisplay: SourceDisplay;
  onSourceDisplayToggle(): void;
  disabled?: boolean;
  className?: string;
  tooltipOverlayClassName?: string;
  testerIds?: TesterIds;
}

/** The tool bar that chooses which sources are shown, and how. */
export const SourceListViewToolbar = memo(function SourceListViewToolbar(props: SourceListViewToolbarProps) {
  const { signalFilterActive, sourceDisplay, disabled = false, className, testerIds = {} } = props;
  const { tooltipOverlayClassName = 'source-list-view-toolbar-tooltip-overlay' } = props;
  const formatMessage = useFormatMessage();
  // The icon shows the current display, while the tip names the one a press leads to: with cards
  // shown, the card icon stands beside the list view tip. The filter's tip likewise tells what a
  // press will do.
  const isCard = sourceDisplay === SourceDisplay.card;
  return (
    <div className={joinClasses('source-list-view-toolbar', className)}>
      <SearchInput
        value={props.searchValue}
        onChange={props.onSearchChange}
        disabled={disabled}
        placeholder={formatMessage({ id: 'custom-group-modal.search-placeholder' })}
        data-tester-id={testerIds.search ?? 'source-list-view-toolbar-search'}
      />
      <TipButton
        tip={formatMessage({
          id: signalFilterActive
            ? 'input-source-group-list-filter-show-all'
            : 'input-source-group-list-filter-signal-only',
        })}
        label={formatMessage({ id: 'input-source-group-list-filter' })}
        isPressed={signalFilterActive}
        disabled={disabled}
        tooltipOverlayClassName={tooltipOverlayClassName}
        data-tester-id={testerIds.filter}
        onClick={props.onSignalFilterToggle}
      >
        <KitIcon
          type="maintain-filter-icon-offline"
          data-tester-id={testerIds.filterIcon ?? 'source-list-view-toolbar-filter'}
        />
      </TipButton>
      <TipButton
        tip={formatMessage({
          id: isCard ? 'input-source-group-list-list-view' : 'input-source-group-list-card-view',
        })}
        label={formatMessage({ id: 'input-source-group-list-toggle-view' })}
        disabled={disabled}
        tooltipOverlayClassName={tooltipOverlayClassName}
        data-tester-id={testerIds.display}
        onClick={props.onSourceDisplayToggle}
      >
        {isCard ? (
          <KitIcon
            type="source-card-view"
            data-tester-id={testerIds.displayCardIcon ?? 'source-list-view-toolbar-card'}
          />
        ) : (
          <KitIcon
            type="source-list-view"
            data-tester-id={testerIds.displayListIcon ?? 'source-list-view-toolbar-list'}
          />
        )}
      </TipButton>
    </div>
  );
});
