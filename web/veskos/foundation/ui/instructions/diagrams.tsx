import type { ReactNode } from 'react';
import { useFormatMessage } from '../PageLanguage';

/** A drawing of 320 by 120 in the colours of the page. Without a label, screen readers ignore it. */
const Diagram = ({ label, children }: { label?: string; children: ReactNode }) => (
  <svg
    className="instruction-diagram"
    viewBox="0 0 320 120"
    role={label ? 'img' : undefined}
    aria-label={label}
    aria-hidden={label ? undefined : true}
  >
    {children}
  </svg>
);

/** Shows how two outputs of one computer become the halves of one picture. */
export const MosaicDiagram = () => (
  <Diagram>
    <path d="M20 30h70v50H20zM40 92h30M55 80v12" />
    <path d="M90 42h70M90 68h70" className="accent" />
    <path d="M160 25h70v60h-70zM230 25h70v60h-70z" />
    <path d="M172 72c30-50 86-50 116 0" className="accent" />
  </Diagram>
);

/** Shows how two devices use each other's inputs. */
export function LinkDiagram() {
  const formatMessage = useFormatMessage();
  return (
    <Diagram label={formatMessage({ id: 'link-setting-instruction-diagram-alt' })}>
      <path d="M15 40h90v40H15zM215 40h90v40h-90z" />
      <path d="M105 54h110m-8-5 8 5-8 5M215 66H105m8-5-8 5 8 5" className="accent" />
      <text x="60" y="64">
        {formatMessage({ id: 'link-setting-instruction-diagram-device-1' })}
      </text>
      <text x="260" y="64">
        {formatMessage({ id: 'link-setting-instruction-diagram-device-2' })}
      </text>
      <text x="160" y="40">
        {formatMessage({ id: 'link-setting-instruction-diagram-input-sharing' })}
      </text>
    </Diagram>
  );
}

/** Shows how a shape and a picture give a picture in this shape. */
export function CutFillDiagram() {
  const formatMessage = useFormatMessage();
  return (
    <Diagram label={formatMessage({ id: 'cut-fill-instruction-diagram-alt' })}>
      <path d="M10 35h80v50H10zM120 35h80v50h-80zM230 35h80v50h-80z" />
      <circle cx="50" cy="60" r="18" className="filled" />
      <path d="m120 75 25-25 20 20 12-12 23 22M101 60h8M105 56v8M211 57h8M211 63h8" />
      <circle cx="270" cy="60" r="18" className="accent" />
      <path d="m255 68 10-10 8 8 5-5 8 8" className="accent" />
      <text x="50" y="104">
        Cut
      </text>
      <text x="160" y="104">
        Fill
      </text>
    </Diagram>
  );
}
