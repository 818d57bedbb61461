import type { ReactNode } from 'react';
import { PanelHeader } from './PanelHeader';
import './panels.css';

interface PanelSectionProps {
  className: string;
  title: string;
  /** An unobtrusive text after the title, such as a count. */
  note?: ReactNode;
  /** The tools at the right end of the header. */
  tools?: ReactNode;
  onTitleClick?(): void;
  children: ReactNode;
}

/** A titled part of a side panel. It takes the remaining height, and its children scroll by themselves. */
export function PanelSection({ className, title, note, tools, onTitleClick, children }: PanelSectionProps) {
  return (
    <section className={`panel-section ${className}`} aria-label={title}>
      <PanelHeader title={title} note={note} tools={tools} onTitleClick={onTitleClick} />
      {children}
    </section>
  );
}
