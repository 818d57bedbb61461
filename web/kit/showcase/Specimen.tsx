import { type ReactNode, useCallback, useState } from 'react';

/** A panel of specimens that belong together. */
export function Shelf({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className="kit-shelf">
      <h3>{title}</h3>
      <div>{children}</div>
    </div>
  );
}

/** A control in one state. Browser tests find it as `[data-specimen="<label>"]`. */
export function Specimen({ label, widthPx, children }: { label: string; widthPx?: number; children: ReactNode }) {
  return (
    <figure className="kit-specimen" data-specimen={label} style={{ width: widthPx }}>
      <figcaption>{label}</figcaption>
      {children}
    </figure>
  );
}

/** Shows what a control reported: a function to call with each report, and the `output` element that lists them. */
export function useReports(): [report: (text: string) => void, output: ReactNode] {
  const [reports, setReports] = useState<string[]>([]);
  const report = useCallback((text: string) => setReports((earlier) => [...earlier, text]), []);
  return [report, <output key="reports">{reports.join(' · ')}</output>];
}
