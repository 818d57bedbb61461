/*
 * Draws a layer's label as one row of words on a dark plate, and shortens names to a given width.
 * The words are measured first, since the width of the canvas follows from them, and painted after
 * the canvas has its size. `shorten` measures with whatever font the context has at that moment,
 * so the font has to be set before it is called.
 */
import { getThemeToken } from '../../../../kit/theme/tokens';
import { formatMessage } from '../../../foundation/messages/lookup';
import type { LayerLabel } from '../scene/canvasScene';

const HEIGHT_PX = 18;
const PADDING_PX = 5;
const MAX_NAME_WIDTH_PX = 180;
const SHORT_NAME_WIDTH_PX = 80;
const LOCK_WIDTH_PX = 8;
const REASON_COLOUR = 'rgb(255 255 255 / 70%)';
/**
 * The body fills y 8 to 14 and is as wide as LOCK_WIDTH_PX; the bow stands on its upper edge. Both
 * are in the units of the label, so they change together with its height.
 */
const LOCK_BODY = 'M0 8h8v6H0z';
const LOCK_BOW = 'M1.75 8V6.5a2.25 2.25 0 0 1 4.5 0V8';

/**
 * Draws the label of a layer in the pixels of the display, so that it is sharp. It lies on a picture, so it is white on
 * black in every theme.
 */
export function drawLabel(label: LayerLabel) {
  const { serial, name, isLocked, isFrozen, isLost, isPictureMissing, isBackup, isThreeD, hasKeyFrames } = label;
  const { pictureObstacle, isNameShort } = label;
  const picture = document.createElement('canvas');
  // This option keeps the canvas out of the graphics card, whose loss would wipe it.
  const context = picture.getContext('2d', { willReadFrequently: true });
  if (!context) return { picture, size: { width: 0, height: 0 } };

  // A canvas outside the page inherits no font, so the family is taken from the body.
  const { fontFamily } = getComputedStyle(document.body);
  const [plain, bold] = [`11px ${fontFamily}`, `600 11px ${fontFamily}`];
  context.font = plain;
  const shownName = shorten(context, name ?? formatMessage({ id: 'layer-no-resource' }), isNameShort);
  const words = [
    { text: serial, font: bold, colour: 'white' },
    { text: shownName, font: plain, colour: name === undefined ? getThemeToken('attention') : 'white' },
    { text: isLost ? formatMessage({ id: 'device-io-nosignal' }) : '', font: bold, colour: getThemeToken('attention') },
    {
      text: isPictureMissing ? formatMessage({ id: 'layer-picture-missing' }) : '',
      font: bold,
      colour: getThemeToken('attention'),
    },
    { text: pictureObstacle ? formatMessage({ id: pictureObstacle }) : '', font: plain, colour: REASON_COLOUR },
    { text: isBackup ? 'BAK' : '', font: bold, colour: getThemeToken('attention') },
    { text: isFrozen ? 'FRZ' : '', font: bold, colour: 'white' },
    { text: isThreeD ? '3D' : '', font: bold, colour: 'white' },
    { text: hasKeyFrames ? 'KF' : '', font: bold, colour: 'white' },
  ].filter(({ text }) => text);

  // Each word takes its width rounded up, plus the padding after it: a first word of 20.3 px
  // starts at 5, and the next one at 31.
  let nextX = PADDING_PX;
  const placed = words.map((word) => {
    const x = nextX;
    context.font = word.font;
    nextX += Math.ceil(context.measureText(word.text).width) + PADDING_PX;
    return { ...word, x };
  });
  const width = nextX + (isLocked ? LOCK_WIDTH_PX + PADDING_PX : 0);

  // Setting the size of a canvas resets its context, so the scale and the fonts have to be set
  // after this.
  picture.width = Math.ceil(width * devicePixelRatio);
  picture.height = Math.ceil(HEIGHT_PX * devicePixelRatio);
  context.scale(devicePixelRatio, devicePixelRatio);
  context.fillStyle = 'rgb(0 0 0 / 65%)';
  context.roundRect(0, 0, width, HEIGHT_PX, 3);
  context.fill();
  for (const { text, font, colour, x } of placed) {
    Object.assign(context, { font, fillStyle: colour }).fillText(text, x, 13);
  }
  if (isLocked) {
    Object.assign(context, { fillStyle: 'white', strokeStyle: 'white', lineWidth: 1.5 }).translate(nextX, 0);
    context.fill(new Path2D(LOCK_BODY));
    context.stroke(new Path2D(LOCK_BOW));
  }
  // The size is worked back from the rounded canvas, so that one pixel of the picture covers one
  // of the display. At a ratio of 1.25 the height of 18 gives 22.5, so 23 pixels, and a size of
  // 18.4.
  return { picture, size: { width: picture.width / devicePixelRatio, height: picture.height / devicePixelRatio } };
}

/**
 * Shortens a name to the widest that fits. Each step halves what is in question: a device takes names of thousands of
 * letters, and measuring is slow.
 */
export function shorten(
  context: Pick<CanvasRenderingContext2D, 'measureText'>,
  text: string,
  isShort?: boolean,
): string {
  const roomPx = isShort ? SHORT_NAME_WIDTH_PX : MAX_NAME_WIDTH_PX;
  const fits = (shown: string) => context.measureText(shown).width <= roomPx;
  if (fits(text)) return text;
  // Spreading splits by code point, so an emoji made of two code units is not cut in half.
  const letters = [...text];
  const cut = (length: number) => `${letters.slice(0, length).join('')}…`;
  // `fitting` letters with the ellipsis are known to fit, except for the 0 at the start, and
  // `tooLong` is the least count ruled out. With 19 letters of 10 px and room for 180, the middles
  // are 9, 14, 16, 17 and 18; only 18 fails, so 17 stay. If not even one letter fits, the ellipsis
  // stands alone.
  let [fitting, tooLong] = [0, letters.length];
  while (tooLong - fitting > 1) {
    const middle = (fitting + tooLong) >> 1;
    if (fits(cut(middle))) fitting = middle;
    else tooLong = middle;
  }
  return cut(fitting);
}
