/*
 * Draws a small SVG picture for each type of test pattern except none. Helpers build fills,
 * stripes, lines and rings, a table assigns the finished drawings to the types, and the export
 * wraps each one in a component without props. All of this happens once, when the module loads.
 */
import type { ComponentType, ReactNode } from 'react';
import { TestPatternType } from '../../foundation/enums/screen';

/**
 * Some drawings use fixed coordinates that suit only 48 by 27, such as the centre at 24 and 13.5,
 * so a new size means changing them too.
 */
const WIDTH = 48;
const HEIGHT = 27;

const fill = (colour: string) => <rect width={WIDTH} height={HEIGHT} fill={colour} />;

/**
 * The colour serves as the key, so no list may repeat one. Eight colours give stripes 6 wide,
 * starting at 0, 6 and so on up to 42.
 */
const stripes = (colours: readonly string[]) =>
  colours.map((colour, at) => (
    <rect key={colour} x={(at * WIDTH) / colours.length} width={WIDTH / colours.length} height={HEIGHT} fill={colour} />
  ));

const steps = (count: number) =>
  Array.from({ length: count }, (_, at) => {
    // Dividing by one less than the count makes the ends pure black and white: eight steps begin
    // 0, 36, 73 and end at 255. A count of 1 would divide zero by zero.
    const level = Math.round((at * 255) / (count - 1));
    return `rgb(${level} ${level} ${level})`;
  });

/**
 * Lines start half a pitch from the edge. A pitch of 6 gives eight vertical ones, from 3 to 45,
 * and four horizontal ones, from 3 to 21.
 */
const lines = (pitch: number) => (
  <path
    d={[
      ...Array.from({ length: Math.floor(WIDTH / pitch) }, (_, at) => `M${(at + 0.5) * pitch} 0v${HEIGHT}`),
      ...Array.from({ length: Math.floor(HEIGHT / pitch) }, (_, at) => `M0 ${(at + 0.5) * pitch}h${WIDTH}`),
    ].join('')}
    stroke="#fff"
  />
);

const ring = (cx: number, cy: number, r: number) => (
  <circle key={`${cx} ${cy}`} cx={cx} cy={cy} r={r} fill="none" stroke="#fff" />
);

/** The frame of a whole-screen pattern goes around all outputs, and the name stands in the middle. */
const wholeScreen = (content: ReactNode) => (
  <>
    {fill('#000')}
    {content}
    <path d={`M${WIDTH / 2} 0v${HEIGHT}`} stroke="#f5a623" strokeDasharray="2 2" />
    <rect x={0.5} y={0.5} width={WIDTH - 1} height={HEIGHT - 1} fill="none" stroke="#f5a623" />
  </>
);

/**
 * The vertical gradient reuses the stripes: scaling swaps their proportions, and the shift by the
 * width brings them back into view after the turn, with black at the top.
 */
const DRAWINGS: Readonly<Record<Exclude<TestPatternType, TestPatternType.none>, ReactNode>> = {
  [TestPatternType.white]: fill('#fff'),
  [TestPatternType.red]: fill('#f00'),
  [TestPatternType.green]: fill('#0f0'),
  [TestPatternType.blue]: fill('#00f'),
  [TestPatternType.black]: fill('#000'),
  [TestPatternType.horizontalGradient]: stripes(steps(WIDTH)),
  [TestPatternType.verticalGradient]: (
    <g transform={`rotate(90) translate(0 ${-WIDTH}) scale(${HEIGHT / WIDTH} ${WIDTH / HEIGHT})`}>
      {stripes(steps(WIDTH))}
    </g>
  ),
  [TestPatternType.grid]: (
    <>
      {fill('#000')}
      {lines(6)}
    </>
  ),
  [TestPatternType.movingVerticalLine]: (
    <>
      {fill('#000')}
      <path d={`M16 0v${HEIGHT}`} stroke="#fff" strokeWidth={2} />
      <path d="M22 13.5h14m-4-4l4 4l-4 4" stroke="#8a93a3" fill="none" />
    </>
  ),
  [TestPatternType.movingHorizontalLine]: (
    <>
      {fill('#000')}
      <path d={`M0 7h${WIDTH}`} stroke="#fff" strokeWidth={2} />
      <path d="M24 11v11m-4-4l4 4l4-4" stroke="#8a93a3" fill="none" />
    </>
  ),
  [TestPatternType.colorBars]: stripes(['#fff', '#ff0', '#0ff', '#0f0', '#f0f', '#f00', '#00f', '#000']),
  [TestPatternType.greySteps]: stripes(steps(8)),
  [TestPatternType.gridWithName]: wholeScreen(
    <>
      {lines(6)}
      <rect x={13} y={9} width={22} height={9} fill="#000" />
      <text x={WIDTH / 2} y={16.5} textAnchor="middle" fontSize={8} fill="#fff">
        Abc
      </text>
    </>,
  ),
  [TestPatternType.circles]: wholeScreen([
    ring(24, 13.5, 11),
    ring(7, 6, 4),
    ring(41, 6, 4),
    ring(7, 21, 4),
    ring(41, 21, 4),
  ]),
};

/**
 * Call this outside rendering, as below: each call makes a new component type, which React would
 * mount afresh.
 */
const toPicture = (drawing: ReactNode) => () => (
  <svg viewBox={`0 0 ${WIDTH} ${HEIGHT}`} width={WIDTH} height={HEIGHT} aria-hidden>
    {drawing}
  </svg>
);

/** A small picture of each test pattern. The pattern has its name beside it, so the picture needs none. */
export const TEST_PATTERN_PICTURES = Object.fromEntries(
  Object.entries(DRAWINGS).map(([type, drawing]) => [type, toPicture(drawing)]),
) as unknown as Readonly<Record<keyof typeof DRAWINGS, ComponentType>>;
