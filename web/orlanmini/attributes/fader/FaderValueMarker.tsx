interface FaderValueMarkerProps {
  /** The value in per cent. */
  value?: number;
  color?: string;
  /** The length of the way from 0 to 100 per cent, in the units of the drawing. */
  height?: number;
  className?: string;
}

/** Marks the value that a fader has not picked up yet. */
export function FaderValueMarker({
  value = 0,
  color = 'Rgba(0,0,0,0.8)',
  height = 515,
  className,
}: FaderValueMarkerProps) {
  const y = height - (height * value) / 100;
  return (
    <svg className={className} width={36} height="100%" viewBox="0 243 100 100" aria-hidden="true">
      <rect x={15} y={y} width={84} height={7} fill={color} />
      <polygon points={`5,${y + 17} 20,${y + 2} 5,${y - 13}`} fill="#FFA800" stroke={color} strokeWidth={1} />
    </svg>
  );
}
