import { colon } from '../../foundation/messages/colon';
import { COLOR_GAMUT_OPTIONS } from '../../foundation/tables/colourOptions';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { GAMUTS, type Gamut, getGamutChartPoints, SPECTRAL_LOCUS, toChartPoint } from './gamutChart';

const SIZE = 160;

const LOCUS = SPECTRAL_LOCUS.map((colour) => toChartPoint(colour, SIZE));

const toPoints = (points: readonly { cx: number; cy: number }[]) => points.map(({ cx, cy }) => `${cx},${cy}`).join(' ');

/** How much of all visible colours a gamut has, beside the other standard gamuts. */
export function GamutChart({ gamut }: { gamut: number }) {
  const formatMessage = useFormatMessage();
  const chosen: Gamut | undefined = GAMUTS[gamut as keyof typeof GAMUTS];
  const option = COLOR_GAMUT_OPTIONS.find(({ value }) => value === gamut);
  if (!chosen || !option) return null;
  const { redPoint, greenPoint, bluePoint, whitePoint } = getGamutChartPoints(chosen, SIZE);
  return (
    <svg
      className="gamut-chart"
      viewBox={`0 0 ${SIZE} ${SIZE}`}
      role="img"
      aria-label={`${formatMessage({ id: 'device-attribute-colorGamut' })}${colon()}${formatMessage({ id: option.labelId })}`}
    >
      <polygon className="visible" points={toPoints(LOCUS)} />
      {Object.entries(GAMUTS).map(([id, other]) => {
        const corners = getGamutChartPoints(other, SIZE);
        return <polygon key={id} points={toPoints([corners.redPoint, corners.greenPoint, corners.bluePoint])} />;
      })}
      <polygon className="chosen" points={toPoints([redPoint, greenPoint, bluePoint])} />
      <circle {...redPoint} r={3} fill="red" />
      <circle {...greenPoint} r={3} fill="lime" />
      <circle {...bluePoint} r={3} fill="blue" />
      <circle {...whitePoint} r={3} fill="white" />
    </svg>
  );
}
