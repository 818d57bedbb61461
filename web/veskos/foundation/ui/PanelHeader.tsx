import type { ReactNode } from 'react';

interface PanelHeaderProps {
  /** A text, or the function that draws the title, such as a row of tabs. */
  title: string | (() => ReactNode);
  /** Quiet text after the title, such as a count. */
  note?: ReactNode;
  /** At the right end. */
  tools?: ReactNode;
}

/** The bar at the top of a panel. */
export function PanelHeader({ title, note, tools }: PanelHeaderProps) {
  const isText = typeof title === 'string';
  return (
    <header className="panel-header title-bar">
      <h2 className="panel-header-title" title={isText ? title : undefined}>
        {isText ? title : title()}
      </h2>
      <span className="note">{note}</span>
      {tools}
    </header>
  );
}
