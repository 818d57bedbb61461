/*
 * Draws one graded quad as a mesh with a shader of its own. The mesh is a unit square that show
 * stretches over the quad's place, while the part of the picture, the colours, the key and the
 * matte reach the shader as uniforms. On the way, pixels become shares of the texture, and colour
 * values and percentages become fractions. The two textures are bound when the node is made and
 * show hands over only areas within them, so SheetNode makes a new node when either source
 * changes.
 */
import { Color, Mesh, MeshGeometry, Shader } from 'pixi.js';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { CutoutType } from '../../../foundation/enums/layer';
import { OnOff } from '../../../foundation/enums/screen';
import type { CutoutSettings, KeyColour } from '../../../foundation/types/inputPicture';
import { type Grading, type Matte, type Quad, WHOLE } from '../paint/quads';
import type { ColourMatrix } from '../scene/colourMatrix';
import { mapRect } from '../view/windowPlacement';
import { createGradingProgram } from './gradingShader';
import type { TextureArea } from './PictureTextures';

/**
 * Used when a grading has no colours. Its rows go to uRed, uGreen and uBlue, and each channel
 * takes only itself.
 */
const UNCHANGED: ColourMatrix = [
  [1, 0, 0, 0],
  [0, 1, 0, 0],
  [0, 0, 1, 0],
];
const MATTE_MODES = { none: 0, plain: 1, inverse: 2 };
const FULL = 255;
const PER_CENT = 100;

/**
 * The names and types have to match those in the grading program. As vector is set further down,
 * this must not run while the module loads; the constructor calls it later.
 */
const listValues = () => ({
  uPart: vector(4),
  uTint: vector(3),
  uAlpha: { type: 'f32' as const, value: 1 },
  uRed: vector(4),
  uGreen: vector(4),
  uBlue: vector(4),
  uKeyType: { type: 'i32' as const, value: 0 },
  uKeyColour: vector(3),
  uKeyLevels: vector(4),
  uKeyCare: vector(3),
  uForeground: vector(4),
  uMatteFrame: vector(4),
  uMattePart: vector(4),
  uMatteCurve: vector(4),
  uMatteMode: { type: 'i32' as const, value: 0 },
});

const vector = <Size extends 3 | 4>(size: Size) => ({
  type: `vec${size}<f32>` as const,
  value: new Float32Array(size),
});

/** Draws a quad whose colours change on the way, in one step and straight to its place. It breaks up a batch. */
export class GradedQuad extends Mesh<MeshGeometry, Shader> {
  constructor(
    readonly source: TextureArea['source'],
    readonly matteSource: TextureArea['source'],
  ) {
    // The corners serve as positions and as texture coordinates, so a point halfway across the
    // quad has 0.5 in both. The indices split the square into two triangles along the line from
    // corner 0 to corner 2.
    const corners = new Float32Array([0, 0, 1, 0, 1, 1, 0, 1]);
    super({
      geometry: new MeshGeometry({ positions: corners, uvs: corners, indices: new Uint32Array([0, 1, 2, 0, 2, 3]) }),
      shader: new Shader({
        glProgram: createGradingProgram(),
        resources: { uPicture: source, uMatte: matteSource, grading: listValues() },
      }),
    });
  }

  show(quad: Quad & { grading: Grading }, picture: TextureArea, mattePicture: TextureArea): void {
    const { rect, colour, alpha, part = WHOLE, grading } = quad;
    const { key, matte, colours: [red, green, blue] = UNCHANGED } = grading;
    this.position.set(rect.x, rect.y);
    // The mesh is one unit wide and high, so its scale is the size itself: 200 for a rect that is
    // 200 wide.
    this.scale.set(rect.width, rect.height);
    const { grading: group } = this.shader?.resources ?? {};
    // Names that are not given keep their last values. Without a key, only uKeyType is set to 0,
    // and without a matte only uMatteMode, so the modes must be looked at before the other values.
    Object.assign(group.uniforms, {
      uPart: toVector(toShares(picture, part)),
      uTint: new Float32Array(Color.shared.setValue(colour).toArray().slice(0, 3)),
      uAlpha: alpha,
      uRed: new Float32Array(red),
      uGreen: new Float32Array(green),
      uBlue: new Float32Array(blue),
      ...toKeyValues(key),
      ...toMatteValues(matte, mattePicture),
    });
    group.update();
  }

  override destroy(): void {
    // Taken out first, since the mesh lets go of both in its own destroy. The geometry belongs to
    // this quad alone and takes its buffers with it.
    const { geometry, shader } = this;
    super.destroy();
    geometry.destroy(true);
    shader?.destroy();
  }
}

/** Turns a part of a picture into shares of the texture that holds it. */
const toShares = ({ source: { width, height }, area }: TextureArea, part: Rectangle) =>
  mapRect({ from: { x: 0, y: 0, width, height }, to: WHOLE }, mapRect({ from: WHOLE, to: area }, part));

/**
 * After toShares, a whole picture that lies at x 256 and is 512 wide, on a texture 1024 wide,
 * arrives here with x 0.25 and width 0.5.
 */
const toVector = ({ x, y, width, height }: Rectangle) => new Float32Array([x, y, width, height]);

const toRgb = ({ R, G, B }: KeyColour) => [R / FULL, G / FULL, B / FULL];

function toKeyValues(key: CutoutSettings | undefined) {
  // Turns per cent into fractions, so 45 becomes 0.45. Key types with only two levels add zeros,
  // because uKeyLevels is a vector of four.
  const levels = (...values: number[]) => new Float32Array(values.map((value) => value / PER_CENT));
  switch (key?.type) {
    case CutoutType.color: {
      const { color, hueRamp, hueClip, saturationClip, saturationGain, spill, shadow, highLigh } = key.hue;
      return {
        uKeyType: 1,
        uKeyColour: new Float32Array(toRgb(color)),
        uKeyLevels: levels(hueRamp, hueClip, saturationClip, saturationGain),
        uKeyCare: levels(spill, shadow, highLigh),
      };
    }
    case CutoutType.intelligent: {
      const { color, mattingStrength, gainAdjust } = key.intelligence;
      return {
        uKeyType: 2,
        uKeyColour: new Float32Array(toRgb(color)),
        uKeyLevels: levels(mattingStrength, gainAdjust, 0, 0),
      };
    }
    case CutoutType.brightness: {
      const { threshold, gain, foregroundColor } = key.brightness;
      // The fourth value is no opacity but a switch: 1 when the foreground colour is on, otherwise
      // 0.
      return {
        uKeyType: 3,
        uKeyLevels: levels(threshold, gain, 0, 0),
        uForeground: new Float32Array([...toRgb(foregroundColor), Number(foregroundColor.enable === OnOff.on)]),
      };
    }
    default:
      return { uKeyType: 0 };
  }
}

/**
 * The frame is turned into shares of the matte's texture, while the part goes on as it is. The
 * curve's points count up to 255: a start at 0 and 51 becomes 0 and 0.2.
 */
function toMatteValues(matte: Matte | undefined, picture: TextureArea) {
  if (!matte) return { uMatteMode: MATTE_MODES.none };
  const { frame, part, isInverse, curve } = matte;
  return {
    uMatteMode: isInverse ? MATTE_MODES.inverse : MATTE_MODES.plain,
    uMatteFrame: toVector(toShares(picture, frame)),
    uMattePart: toVector(part),
    uMatteCurve: new Float32Array([curve.start.x, curve.start.y, curve.end.x, curve.end.y].map((at) => at / FULL)),
  };
}
