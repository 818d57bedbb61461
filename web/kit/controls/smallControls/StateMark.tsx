import type { ReactNode } from 'react';
import './stateMark.css';

export type Tone = 'good' | 'active' | 'attention' | 'error' | 'quiet';

/** Draws a coloured dot before the words that say the same. */
export function StateMark({ tone, title, children }: { tone: Tone; title?: string; children: ReactNode }) {
  return (
    <span className="state" data-tone={tone} title={title}>
      {children}
    </span>
  );
}
