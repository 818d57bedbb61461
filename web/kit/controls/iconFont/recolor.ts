/** The colours of an icon: one for each shape, or "pure" for the colour of the text. */
export type IconColors = readonly string[] | 'pure';

/** Gives shapes their colours. Those beyond the end of the list get its last one; an empty entry changes nothing. */
export function recolor(shapes: Iterable<Element>, attribute: 'fill' | 'stroke', colorful: IconColors): void {
  const colors = colorful === 'pure' ? [] : colorful;
  const fallback = colors.at(-1) ?? 'currentColor';
  [...shapes].forEach((shape, position) => {
    const color = colors[position] ?? fallback;
    if (color) shape.setAttribute(attribute, color);
  });
}
