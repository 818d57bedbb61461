import type { Rectangle, Size } from '../../../../common/geometry/shapes';
import type { UmdTitles } from '../scene/canvasScene';
import type { Palette, TitleWish } from './Palette';
import { type Quad, showPicture } from './quads';

const INSET_PX = 3;

/**
 * Paints the titles along the lower edge of a multiviewer window: what it shows on the left, and the name of that on
 * the right, with a mark for a black picture and one for a frozen one. Where there is no room for both, the name stays,
 * or at least its beginning.
 */
export function paintUmdTitles(umd: UmdTitles, visible: Rectangle, palette: Palette): Quad[] {
  const { left, right, colour } = umd;
  const marks = [...(umd.isBlack ? ['FTB'] : []), ...(umd.isFrozen ? ['FRZ'] : [])];
  const draw = (title: Omit<TitleWish, 'colour'>) => palette.getTitlePicture({ ...title, colour });
  const bottom = visible.y + visible.height - INSET_PX;
  const fits = ({ size }: { size: Size }) => size.width + 2 * INSET_PX <= visible.width;
  const whole = draw({ text: right, marks });
  if ((!right && marks.length === 0) || whole.size.height + INSET_PX > visible.height) return [];
  const name = fits(whole) ? whole : draw({ text: right, marks, isNameShort: true });
  const fitting = fits(name) ? name : draw({ text: '', marks });
  if (!fits(fitting) || (fitting !== name && marks.length === 0)) return [];
  const x = visible.x + visible.width - INSET_PX - fitting.size.width;
  const quads = [showPicture({ x, y: bottom - fitting.size.height, ...fitting.size }, fitting.picture)];
  if (!left) return quads;
  const kind = draw({ text: left, marks: [] });
  if (visible.x + 2 * INSET_PX + kind.size.width > x) return quads;
  return [showPicture({ x: visible.x + INSET_PX, y: bottom - kind.size.height, ...kind.size }, kind.picture), ...quads];
}
