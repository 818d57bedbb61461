import type { RegionProps } from '../regionProps';

/** The preview of one screen, with its layers as boxes. */
export function CanvasRegion(_: RegionProps) {
  return <section className="canvas-region" />;
}
