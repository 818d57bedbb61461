import type { ReactNode } from 'react';
import './panels.css';

/**
 * The bar above a work area. An `<hr>` in it divides groups; an element of the class "spring" pushes the rest right.
 */
export function Toolbar({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="toolbar" role="toolbar" aria-label={label}>
      {children}
    </div>
  );
}
