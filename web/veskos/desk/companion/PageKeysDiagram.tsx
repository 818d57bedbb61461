/**
 * Draws two rows of seven keys as an SVG and marks the last key of each row, P− above and P+
 * below. Sizes are in pixels, and everything is placed from the key size and the gap.
 */
const COLUMNS = 7;
const KEY = { size: 26, gap: 6 };
const STEP = KEY.size + KEY.gap;

/** The keys of the small desk that turn its pages, beside those of the companion that they lead to. */
export const PageKeysDiagram = () => (
  <svg width={COLUMNS * STEP} height={2 * STEP} role="img" aria-hidden>
    {Array.from({ length: 2 * COLUMNS }, (_, place) => {
      const isPageKey = place % COLUMNS === COLUMNS - 1;
      // Row and column come from the running number: place 13 is column 6 in row 1, so with a step
      // of 32 it stands at x 192 and y 32.
      const [x, y] = [(place % COLUMNS) * STEP, Math.floor(place / COLUMNS) * STEP];
      return (
        <g key={place}>
          <rect
            x={x}
            y={y}
            width={KEY.size}
            height={KEY.size}
            rx={4}
            fill={isPageKey ? 'var(--selected)' : 'none'}
            stroke={isPageKey ? 'var(--selected)' : 'currentColor'}
          />
          {isPageKey && (
            <text x={x + KEY.size / 2} y={y + KEY.size / 2 + 4} textAnchor="middle" fontSize="11" fill="#fff">
              {place < COLUMNS ? 'P−' : 'P+'}
            </text>
          )}
        </g>
      );
    })}
  </svg>
);
