import type { Platform, PlatformWindow } from '../../platform/index';
import { warnOf } from '../log';

/** Keeps a window inside the work area of the primary display while the operator drags it. */
export function limitWindowMovePosition({ getDisplays }: Pick<Platform, 'getDisplays'>, window: PlatformWindow): void {
  const area = getDisplays().find(({ isPrimary }) => isPrimary)?.workArea;
  if (!area) return;
  // A window that is wider than the screen stays at the left edge.
  const keep = (position: number, size: number, room: number) => Math.max(0, Math.min(position, room - size));
  window.followMoves(({ x, y, width, height }) => {
    const kept = { x: keep(x, width, area.width), y: keep(y, height, area.height) };
    if (kept.x !== x || kept.y !== y) window.setBounds(kept).catch(warnOf('[子窗口]'));
  });
}
