/*
 * Holds the shader pair that recolours, keys and mattes a quad, and makes the PixiJS program from
 * it. The fragment stage reads the picture, takes the alpha out of its colour and tints it. At
 * most one key then sets the opacity, and the matte multiplies it. The colour rows come last, so
 * keys compare the tinted colours from before that change. The result is multiplied by its alpha
 * again, as the picture was when read.
 */
import { GlProgram } from 'pixi.js';

/**
 * The corners have to run from 0 to 1, since `vPlace` is used directly as the place within the
 * part and the matte. A part of negative size mirrors the picture: starting at 1 with a width of
 * -0.5, it is read from 1 down to 0.5. GLSL wants the version at the very start of the source, so
 * nothing may stand before it in the string.
 */
const vertex = `#version 300 es
in vec2 aPosition;
uniform mat3 uProjectionMatrix;
uniform mat3 uWorldTransformMatrix;
uniform mat3 uTransformMatrix;
out vec2 vPlace;

void main() {
  vec3 position = uProjectionMatrix * uWorldTransformMatrix * uTransformMatrix * vec3(aPosition, 1.0);
  gl_Position = vec4(position.xy, 0.0, 1.0);
  vPlace = aPosition;
}
`;

// The program for quads whose colours change. All levels that the operator sets arrive as 0 to 1.
const fragment = `#version 300 es
in vec2 vPlace;
out vec4 outColour;

uniform sampler2D uPicture;
uniform vec4 uPart;
uniform vec3 uTint;
uniform float uAlpha;

uniform vec4 uRed;
uniform vec4 uGreen;
uniform vec4 uBlue;

uniform int uKeyType;
uniform vec3 uKeyColour;
uniform vec4 uKeyLevels;
uniform vec3 uKeyCare;
uniform vec4 uForeground;

uniform sampler2D uMatte;
uniform vec4 uMatteFrame;
uniform vec4 uMattePart;
uniform vec4 uMatteCurve;
uniform int uMatteMode;

const vec3 LUMA = vec3(0.2126, 0.7152, 0.0722);

/** Reads a picture. It stays a pixel away from the edge of the part: beyond it other pictures lie. */
vec4 read(sampler2D picture, vec4 part, vec2 place) {
  vec2 start = min(part.xy, part.xy + part.zw);
  vec2 size = abs(part.zw);
  vec2 inset = min(1.0 / vec2(textureSize(picture, 0)), size / 4.0);
  return texture(picture, clamp(part.xy + place * part.zw, start + inset, start + size - inset));
}

/** Blue and red against the brightness: its direction is the hue and its length the saturation. */
vec2 toChroma(vec3 colour) {
  return (colour.br - dot(colour, LUMA)) / vec2(1.8556, 1.5748);
}

vec3 toColour(float brightness, vec2 chroma) {
  vec2 blueRed = brightness + chroma * vec2(1.8556, 1.5748);
  return vec3(blueRed.y, (brightness - dot(blueRed, LUMA.br)) / LUMA.g, blueRed.x);
}

/**
 * Keys by hue. Levels: width of the soft edge, hue that goes, saturation that stays, gain. Care: spill, shadows,
 * highlights.
 */
vec4 keyHue(vec3 colour) {
  float brightness = dot(colour, LUMA);
  float keyBrightness = dot(uKeyColour, LUMA);
  vec2 chroma = toChroma(colour);
  vec2 key = toChroma(uKeyColour);
  float strength = length(key);
  if (strength < 0.02) return vec4(colour, 1.0);
  vec2 direction = key / strength;

  float angle = acos(clamp(dot(chroma, direction) / max(length(chroma), 0.0001), -1.0, 1.0)) / 1.5708;
  float likeness = 1.0 - smoothstep(uKeyLevels.y, uKeyLevels.y + uKeyLevels.x + 0.001, angle);
  // Where the background lies in shadow or shines, it has less colour.
  float shade = max(1.0 - brightness / max(keyBrightness, 0.01), 0.0) * uKeyCare.y;
  float shine = max((brightness - keyBrightness) / max(1.0 - keyBrightness, 0.01), 0.0) * uKeyCare.z;
  float leastSaturation = uKeyLevels.z * (1.0 - min(shade + shine, 1.0));
  float saturation = clamp((length(chroma) / strength - leastSaturation) * (1.0 + 9.0 * uKeyLevels.w), 0.0, 1.0);

  float spill = max(dot(chroma, direction), 0.0) * uKeyCare.x;
  return vec4(toColour(brightness, chroma - spill * direction), 1.0 - likeness * saturation);
}

/** Keys by likeness to a colour. Levels: how unlike a colour may be and still go, and how hard the edge is. */
vec4 keyLikeness(vec3 colour) {
  float reach = uKeyLevels.x * 0.8;
  return vec4(colour, smoothstep(reach, reach + 0.02 + 0.3 * (1.0 - uKeyLevels.y), distance(colour, uKeyColour)));
}

/** Keys by brightness. Levels: the brightness up to which all goes, and how hard the edge is. */
vec4 keyBrightness(vec3 colour) {
  float kept = clamp((dot(colour, LUMA) - uKeyLevels.x) * (1.0 + 15.0 * uKeyLevels.y), 0.0, 1.0);
  return vec4(mix(colour, uForeground.rgb, uForeground.a), kept);
}

float readMatte() {
  vec2 place = uMattePart.xy + vPlace * uMattePart.zw;
  if (place != clamp(place, 0.0, 1.0)) return 0.0;
  float brightness = dot(read(uMatte, uMatteFrame, place).rgb, LUMA);
  float along = clamp((brightness - uMatteCurve.x) / max(uMatteCurve.z - uMatteCurve.x, 0.001), 0.0, 1.0);
  float opacity = mix(uMatteCurve.y, uMatteCurve.w, along);
  return uMatteMode == 2 ? 1.0 - opacity : opacity;
}

void main() {
  vec4 pixel = read(uPicture, uPart, vPlace);
  vec4 graded = vec4(pixel.rgb / max(pixel.a, 0.001) * uTint, 1.0);
  if (uKeyType == 1) graded = keyHue(graded.rgb);
  if (uKeyType == 2) graded = keyLikeness(graded.rgb);
  if (uKeyType == 3) graded = keyBrightness(graded.rgb);
  if (uMatteMode > 0) graded.a *= readMatte();
  vec4 source = vec4(graded.rgb, 1.0);
  vec3 colour = clamp(vec3(dot(source, uRed), dot(source, uGreen), dot(source, uBlue)), 0.0, 1.0);
  float alpha = graded.a * pixel.a * uAlpha;
  outColour = vec4(colour * alpha, alpha);
}
`;

/**
 * PixiJS keeps programs by their sources, so repeated calls share one. The uniform names in the
 * sources must match those that the caller sets. As examples of the levels, a likeness key of 0.5
 * removes colours up to a distance of 0.4, and its soft edge is 0.02 wide at full hardness and
 * 0.32 at none. A matte curve of (0.2, 0, 0.8, 1) turns a brightness of 0.5 into half opacity;
 * mode 2 inverts that, but outside the matte the opacity is 0 in both modes.
 */
export const createGradingProgram = () => GlProgram.from({ name: 'grading', vertex, fragment });
