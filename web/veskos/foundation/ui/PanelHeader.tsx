import type { ReactNode } from 'react';

interface PanelHeaderProps {
  /** A text, or the function that draws the title, such as a row of tabs. */
  title: string | (() => ReactNode);
  /** Quiet text after the title, such as a count. */
  note?: ReactNode;
  /** At the right end. */
  tools?: ReactNode;
  /** For what no one is meant to find by chance. So the title is no button, and no key reaches it. */
  onTitleClick?(): void;
}

/** The bar at the top of a panel. */
export function PanelHeader({ title, note, tools, onTitleClick }: PanelHeaderProps) {
  const isText = typeof title === 'string';
  return (
    <header className="panel-header title-bar">
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: only for several quick taps. */}
      <h2 className="panel-header-title" title={isText ? title : undefined} onClick={onTitleClick}>
        {isText ? title : title()}
      </h2>
      <span className="note">{note}</span>
      {tools}
    </header>
  );
}
