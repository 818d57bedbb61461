/** One colour for each shape of an icon, or "pure" for the colour of the text. */
export type IconColors = readonly string[] | 'pure';

/** Shapes beyond the end of the list get its last colour; a shape whose entry is empty keeps its own. */
export function recolor(shapes: Iterable<Element>, attribute: 'fill' | 'stroke', colorful: IconColors): void {
  const colors = colorful === 'pure' ? [] : colorful;
  const fallback = colors.at(-1) ?? 'currentColor';
  [...shapes].forEach((shape, position) => {
    const color = colors[position] ?? fallback;
    if (color) shape.setAttribute(attribute, color);
  });
}
