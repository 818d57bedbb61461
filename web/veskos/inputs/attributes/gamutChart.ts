import { ColorGamut } from '../../foundation/enums/colour';

interface Chromaticity {
  x: number;
  y: number;
}

/** The colours from which all others of a gamut are mixed, and its white. */
export interface Gamut {
  rLxy: Chromaticity;
  gLxy: Chromaticity;
  bLxy: Chromaticity;
  wLxy: Chromaticity;
}

/** The red, green and blue of the standards: x and y of each, in this order. */
const BT709 = [0.64, 0.33, 0.3, 0.6, 0.15, 0.06] as const;
const DCI_P3 = [0.68, 0.32, 0.265, 0.69, 0.15, 0.06] as const;
const BT2020 = [0.708, 0.292, 0.17, 0.797, 0.131, 0.046] as const;

const D65 = { x: 0.3127, y: 0.329 };
const DCI_WHITE = { x: 0.314, y: 0.351 };

const toGamut = ([rx, ry, gx, gy, bx, by]: readonly [number, number, number, number, number, number], wLxy = D65) => ({
  rLxy: { x: rx, y: ry },
  gLxy: { x: gx, y: gy },
  bLxy: { x: bx, y: by },
  wLxy,
});

export const GAMUTS: Readonly<Partial<Record<ColorGamut, Gamut>>> = {
  [ColorGamut.Rec709]: toGamut(BT709),
  [ColorGamut.DCIP3]: toGamut(DCI_P3, DCI_WHITE),
  [ColorGamut.Rec2020]: toGamut(BT2020),
  [ColorGamut.P3D65]: toGamut(DCI_P3),
};

/** The ends of the chart's axes. */
const FAREST = { x: 0.8, y: 0.9 };

export const toChartPoint = ({ x, y }: Chromaticity, size: number) => ({
  cx: (x / FAREST.x) * size,
  cy: (1 - y / FAREST.y) * size,
});

/** Gives the corners and the white point of a gamut on a chart with sides of this length. */
export const getGamutChartPoints = ({ rLxy, gLxy, bLxy, wLxy }: Gamut, size: number) => ({
  redPoint: toChartPoint(rLxy, size),
  greenPoint: toChartPoint(gLxy, size),
  bluePoint: toChartPoint(bLxy, size),
  whitePoint: toChartPoint(wLxy, size),
});

/** The purest colours, from violet to red: the border of what an eye can see. */
export const SPECTRAL_LOCUS: readonly Chromaticity[] = [
  ...[
    [0.1741, 0.005],
    [0.1714, 0.0051],
    [0.1644, 0.0109],
    [0.151, 0.0227],
    [0.1355, 0.0399],
    [0.1096, 0.0868],
    [0.0913, 0.1327],
    [0.0687, 0.2007],
    [0.0454, 0.295],
    [0.0235, 0.4127],
    [0.0082, 0.5384],
    [0.0039, 0.6548],
    [0.0139, 0.7502],
    [0.0389, 0.812],
    [0.0743, 0.8338],
    [0.1142, 0.8262],
    [0.1547, 0.8059],
    [0.2296, 0.7543],
    [0.3016, 0.6923],
    [0.3731, 0.6245],
    [0.4441, 0.5547],
    [0.5125, 0.4866],
    [0.5752, 0.4242],
    [0.627, 0.3725],
    [0.6658, 0.334],
    [0.7006, 0.2993],
    [0.7347, 0.2653],
  ].map(([x = 0, y = 0]) => ({ x, y })),
];
