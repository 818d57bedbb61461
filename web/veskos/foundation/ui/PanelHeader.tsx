import type { ReactNode } from 'react';

interface PanelHeaderProps {
  /** The title: a text, or a function that draws it, such as a row of tabs. */
  title: string | (() => ReactNode);
  /** An unobtrusive text after the title, such as a count. */
  note?: ReactNode;
  /** The tools at the right end of the header. */
  tools?: ReactNode;
  /**
   * Called for a click on the title. It is for hidden functions that nobody should find by chance, so the title is no
   * button and no key reaches it.
   */
  onTitleClick?(): void;
}

/** The header of a panel. */
export function PanelHeader({ title, note, tools, onTitleClick }: PanelHeaderProps) {
  const isText = typeof title === 'string';
  return (
    <header className="panel-header title-bar">
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: only for several quick taps. */}
      <h2 className="panel-header-title" title={isText ? title : undefined} onClick={onTitleClick}>
        {isText ? title : title()}
      </h2>
      <span className="note" data-count={typeof note === 'number'}>
        {note}
      </span>
      {tools}
    </header>
  );
}
