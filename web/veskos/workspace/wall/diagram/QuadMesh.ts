/*
 * Draws a whole list of quads as one Pixi mesh with its own shader. Showing a list sets the
 * uniforms and hands over the corner numbers only if the list or its version is another one. The
 * attributes must follow the order in which the list writes its fields: place, shift, place on the
 * texture, colour.
 */
import { Buffer, BufferUsage, Geometry, GlProgram, Mesh, Shader, type TextureSource, UniformGroup } from 'pixi.js';
import { FIELDS_PER_CORNER, type Quads } from './Quads';

const BYTES_PER_FIELD = 4;
/**
 * 7 fields of 4 bytes make 28 bytes a corner. The colour packs its four channels into one field.
 */
const STRIDE = FIELDS_PER_CORNER * BYTES_PER_FIELD;
const INDICES = [0, 1, 2, 0, 2, 3];

/**
 * The shift is added after the view's transforms and before the projection, so zooming moves a
 * corner but leaves its shift the same size.
 */
const vertex = `#version 300 es
in vec2 aPosition;
in vec2 aShift;
in vec2 aPlace;
in vec4 aColour;
uniform mat3 uProjectionMatrix;
uniform mat3 uWorldTransformMatrix;
uniform mat3 uTransformMatrix;
uniform float uShiftScale;
out vec2 vPlace;
out vec4 vColour;

void main() {
  vec3 onView = uWorldTransformMatrix * uTransformMatrix * vec3(aPosition, 1.0);
  vec3 position = uProjectionMatrix * vec3(onView.xy + aShift * uShiftScale, 1.0);
  gl_Position = vec4(position.xy, 0.0, 1.0);
  vPlace = aPlace;
  vColour = aColour;
}
`;

/**
 * Only the alpha of the texture counts. Plain rectangles point at its white spot, where cover is
 * 1, and get their full colour. Where cover is 0, black with the opacity uShade remains.
 */
const fragment = `#version 300 es
in vec2 vPlace;
in vec4 vColour;
uniform sampler2D uLetters;
uniform float uShade;
out vec4 outColour;

void main() {
  float cover = texture(uLetters, vPlace).a;
  outColour = vColour * cover + vec4(0.0, 0.0, 0.0, uShade * (1.0 - cover));
}
`;

/** Draws quads in one step. Zoom and pan only move the mesh. */
export class QuadMesh extends Mesh<Geometry, Shader> {
  private readonly corners: Buffer;
  private readonly order: Buffer;
  private readonly uniforms: UniformGroup;
  private shown: { quads: Quads; version: number } | undefined;
  private orderedCount = 0;

  constructor(letters: TextureSource) {
    const corners = new Buffer({ data: new Float32Array(FIELDS_PER_CORNER * 4), usage: BufferUsage.VERTEX });
    const order = new Buffer({ data: new Uint32Array(INDICES), usage: BufferUsage.INDEX });
    const field = (format: 'float32x2' | 'unorm8x4', at: number) => ({
      buffer: corners,
      format,
      stride: STRIDE,
      offset: at * BYTES_PER_FIELD,
    });
    const uniforms = new UniformGroup({
      uShiftScale: { value: 1, type: 'f32' },
      uShade: { value: 0, type: 'f32' },
    });
    super({
      geometry: new Geometry({
        attributes: {
          aPosition: field('float32x2', 0),
          aShift: field('float32x2', 2),
          aPlace: field('float32x2', 4),
          aColour: field('unorm8x4', 6),
        },
        indexBuffer: order,
      }),
      shader: new Shader({
        glProgram: GlProgram.from({ name: 'wall-quads', vertex, fragment }),
        resources: { uLetters: letters, wall: uniforms },
      }),
    });
    this.corners = corners;
    this.order = order;
    this.uniforms = uniforms;
  }

  show(quads: Quads, shiftScale: number, shade: number): void {
    this.visible = quads.count > 0;
    const { uniforms } = this.uniforms;
    if (uniforms.uShiftScale !== shiftScale || uniforms.uShade !== shade) {
      Object.assign(uniforms, { uShiftScale: shiftScale, uShade: shade });
      this.uniforms.update();
    }
    // Comes after the uniforms, which may change while the quads stay the same. A list is refilled
    // in place, so its identity alone does not tell of a change.
    if (this.shown?.quads === quads && this.shown.version === quads.version) return;
    this.shown = { quads, version: quads.version };
    if (quads.count === 0) return;
    const length = quads.count * FIELDS_PER_CORNER * 4;
    // A view of the filled part, without a copy: 10 quads take 280 numbers.
    this.corners.data = quads.numbers.subarray(0, length);
    // The indices depend on the count alone.
    if (quads.count !== this.orderedCount) this.order.data = listIndices(quads.count);
    this.orderedCount = quads.count;
  }

  override destroy(): void {
    // Taken out first, because the mesh drops both references when it is destroyed.
    const { geometry, shader } = this;
    super.destroy();
    geometry.destroy(true);
    shader?.destroy();
  }
}

/**
 * Each quad is two triangles over its own four corners, so quad 1 gives 4, 5, 6, 4, 6, 7.
 */
function listIndices(count: number): Uint32Array {
  const indices = new Uint32Array(count * INDICES.length);
  for (let quad = 0; quad < count; quad++) {
    for (const [at, corner] of INDICES.entries()) indices[quad * INDICES.length + at] = quad * 4 + corner;
  }
  return indices;
}
