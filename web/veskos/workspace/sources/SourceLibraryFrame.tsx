import { type ReactNode, useEffect, useRef, useState } from 'react';
import { PanelRadio } from '../../../kit/controls/smallControls';
import { SearchInput } from '../../../kit/controls/textInputs';
import { hostListDrags } from '../../../kit/gestures/trackListDrag';
import { SECOND_HIGHLIGHT_COLOUR } from '../../foundation/layout/highlightKeyword';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SearchColourContext, SearchContext } from '../../foundation/ui/SearchedText';
import { DragBoxOverlay } from './DragBoxOverlay';
import { SourceDialogHost } from './SourceDialogHost';
import './sourceLibrary.css';

interface SourceLibraryFrameProps<Tab extends MessageId> {
  tabs: readonly Tab[];
  tab: Tab;
  onTab(tab: Tab): void;
  /** Beside the tabs. */
  tools?: ReactNode;
  /** The list of the open tab, with only what was searched for. */
  children(search: string): ReactNode;
}

/** The tabs and the search around lists of sources, which can be dragged from there to a canvas. */
export function SourceLibraryFrame<Tab extends MessageId>(props: SourceLibraryFrameProps<Tab>) {
  const { tabs, tab, onTab, tools, children } = props;
  const formatMessage = useFormatMessage();
  const [search, setSearch] = useState('');
  const panel = useRef<HTMLDivElement>(null);
  useEffect(() => (panel.current ? hostListDrags(panel.current) : undefined), []);
  const wanted = search.trim();
  return (
    <section className="source-library" aria-label={formatMessage({ id: 'device-source-list' })}>
      <header className="title-bar">
        <PanelRadio tabArray={tabs} clickedIndex={tabs.indexOf(tab)} onClick={(index) => onTab(tabs[index] ?? tab)} />
        {tools}
        <SearchInput
          id="source-search"
          placeholder={formatMessage({ id: 'source-library-search' })}
          value={search}
          onChange={setSearch}
        />
      </header>
      <div ref={panel} role="tabpanel" aria-label={formatMessage({ id: tab })}>
        <SearchColourContext value={SECOND_HIGHLIGHT_COLOUR}>
          <SearchContext value={wanted}>{children(wanted)}</SearchContext>
        </SearchColourContext>
      </div>
      <DragBoxOverlay />
      <SourceDialogHost />
    </section>
  );
}
