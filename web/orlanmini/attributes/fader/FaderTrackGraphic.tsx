import { joinClasses } from '../../../kit/controls/joinClasses';
import './virtualFader.css';

/** The colours of each rail of a track, from its outer to its inner edge. */
export const FADER_COLORS = {
  grey: { startColorDefault: '#4A4E55', midColorDefault: '#5C6169', endColorDefault: '#3C4046' },
  blue: { startColorDefault: '#1A91FA', midColorDefault: '#5CB3FF', endColorDefault: '#0F6CC0' },
  green: { startColorDefault: '#17B85A', midColorDefault: '#4FDD8A', endColorDefault: '#0E8A42' },
  orange: { startColorDefault: '#F28C1E', midColorDefault: '#FFB35C', endColorDefault: '#BF6A0C' },
  purple: { startColorDefault: '#9A6BF2', midColorDefault: '#BE9CFF', endColorDefault: '#7446C9' },
} as const;

export type FaderColor = keyof typeof FADER_COLORS;

interface FaderGradientProps {
  id: string;
  startColor: string;
  midColor: string;
  endColor: string;
  midOffset: number;
  endOffset: number;
  x1: number;
  y1: number;
  x2: number;
  y2: number;
  gradientUnits: 'userSpaceOnUse' | 'objectBoundingBox';
}

export const FaderGradient = ({
  startColor,
  midColor,
  endColor,
  midOffset,
  endOffset,
  ...gradient
}: FaderGradientProps) => (
  <linearGradient {...gradient}>
    <stop stopColor={startColor} offset={0} />
    <stop stopColor={midColor} offset={midOffset} />
    <stop stopColor={endColor} offset={endOffset} />
  </linearGradient>
);

/** The two rails of a fader. They are drawn once dark and, as far as the value reaches, once lit. */
export function FaderTrackGraphic({ color = 'grey', className }: { color?: FaderColor; className?: string }) {
  const { startColorDefault, midColorDefault, endColorDefault } = FADER_COLORS[color];
  const gradient = {
    startColor: startColorDefault,
    midColor: midColorDefault,
    endColor: endColorDefault,
    midOffset: 0.485,
    endOffset: 1,
    y1: 86.5,
    y2: 86.5,
    gradientUnits: 'userSpaceOnUse' as const,
  };
  return (
    <svg
      className={joinClasses('fader-rails', className)}
      viewBox="0 0 30 200"
      preserveAspectRatio="none"
      aria-hidden="true"
    >
      <rect x={2} y={1} width={9} height={198} fill={`url(#d${color})`} />
      <rect x={11} y={1} width={2} height={198} fill="#333537" />
      <rect x={17} y={1} width={2} height={198} fill="#333537" />
      <rect x={19} y={1} width={9} height={198} fill={`url(#h${color})`} />
      <defs>
        <FaderGradient id={`d${color}`} {...gradient} x1={12} x2={3} />
        <FaderGradient id={`h${color}`} {...gradient} x1={27} x2={18} />
      </defs>
    </svg>
  );
}
