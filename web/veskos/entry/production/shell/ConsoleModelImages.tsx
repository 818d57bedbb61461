import type { ComponentType } from 'react';
import { cfg } from '../../../foundation/config/runtimeConfig';

type ConsoleModel = 'orlan' | 'skelda' | 'orlanpro' | 'skeldapro';
type ImageTable = Readonly<Record<ConsoleModel, ComponentType>>;

/** Draws equal parts side by side, between these edges. */
const row = (count: number, [left, right]: readonly [number, number], y: number, height: number) => {
  const step = (right - left) / count;
  return Array.from({ length: count }, (_, index) => {
    const x = left + index * step;
    return <rect key={x} x={x} y={y} width={step - 2} height={height} rx={1} />;
  });
};

const draw = (name: string, widthPx: number, parts: React.ReactNode) =>
  function ConsoleImage() {
    return (
      <svg viewBox={`0 0 ${widthPx} 72`} height={72} role="img" aria-label={name}>
        <rect className="body" x={1} y={1} width={widthPx - 2} height={70} rx={4} />
        {parts}
      </svg>
    );
  };

/**
 * Draws a console from the front: the screen that folds up, and below it keys and faders. The larger models have a
 * second block of keys.
 */
const drawFront = (name: string, widthPx: number, keys: number) =>
  draw(
    name,
    widthPx,
    <>
      <rect x={8} y={6} width={widthPx - 16} height={26} rx={2} />
      {[38, 46, 54].map((y) => row(keys, [8, widthPx - 34], y, 6))}
      {row(3, [widthPx - 30, widthPx - 6], 38, 26)}
    </>,
  );

/** Draws a console from behind: the connectors for pictures above, all others below. */
const drawRear = (name: string, widthPx: number, connectors: number) =>
  draw(
    name,
    widthPx,
    <>
      {row(connectors, [12, widthPx - 12], 18, 12)}
      {row(connectors + 2, [12, widthPx - 12], 42, 10)}
    </>,
  );

const forModels = (small: ComponentType, large: ComponentType): ImageTable => ({
  orlan: small,
  skelda: small,
  orlanpro: large,
  skeldapro: large,
});

/** How each model of console looks to those who plug cables into it. */
export const ConsoleModelImages = {
  front: forModels(drawFront('front', 120, 8), drawFront('front', 176, 14)),
  rear: forModels(drawRear('rear', 120, 6), drawRear('rear', 176, 9)),
} as const satisfies Record<string, ImageTable>;

/** The console that the tool runs on, from both sides. */
export function ConsolePicture() {
  const model = cfg.runtime as ConsoleModel;
  const { [model]: Front } = ConsoleModelImages.front;
  const { [model]: Rear } = ConsoleModelImages.rear;
  return (
    Front &&
    Rear && (
      <div className="console-picture">
        <Front />
        <Rear />
      </div>
    )
  );
}
