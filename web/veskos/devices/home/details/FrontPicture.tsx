/*
 * Draws a simplified front of a device as an SVG from a few traits of its model. From left to
 * right come the ear, the intake with its slits, the display and the keys, with the name plate at
 * the lower right. The width is fixed and the height grows with the rack units, so pictures of
 * different models keep their proportions to each other. Without a device record or a picture for
 * the model it draws nothing.
 */
import { getDeviceModelDisplayName } from '../../../api/stores/deviceModelName';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { getDeviceFrontPicture } from './frontPictures';

/**
 * These are units of the viewBox and not pixels, so the style may scale the whole picture.
 */
const WIDTH = 480;
const UNIT = 44;
const EAR = 16;
const GAP = 10;
const KEY = 14;
/**
 * Both the height of a slit and the space below it, so slits repeat every 12 units.
 */
const SLIT = 6;

/**
 * The picture of a device from the front, so that it is found in its rack. Draws nothing for a model without a picture.
 */
export function FrontPicture({ sn }: { sn: string }) {
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  if (!device) return null;
  const { modelId, neutral } = device;
  // The device's own neutral data, if it has any, is passed as the only entry under its serial
  // number.
  const picture = getDeviceFrontPicture(modelId, sn, neutral ? [{ sn, ...neutral }] : []);
  if (!picture) return null;

  const { heightUnits, plate, hasDisplay, keyCount, intake } = picture;
  const height = heightUnits * UNIT;
  const inner = WIDTH - 2 * EAR;
  // The intake is a share of the width between the ears. That width is 480 - 32 = 448, so a share
  // of 0.5 gives 224.
  const intakeWidth = inner * intake;
  // One rack unit leaves 44 - 20 = 24 units of height, which holds two slits, at 10 and 22.
  // Rounding down keeps a slit from reaching into the lower margin.
  const slits = Array.from({ length: Math.floor((height - 2 * GAP) / SLIT / 2) }, (_, at) => GAP + at * SLIT * 2);
  // With an intake of 224, the controls begin at 16 + 224 + 10 = 250.
  const controlsX = EAR + intakeWidth + GAP;
  // Without a display the width is 0, and the keys move left into its place. They stand in rows of
  // four, 18 units apart, so the fifth key opens the second row.
  const displayWidth = hasDisplay ? 72 : 0;
  // Two heights, combined with the middle of each ear, give four holes.
  const holes = [GAP, height - GAP];
  return (
    <svg
      className="front-picture"
      viewBox={`-1 -1 ${WIDTH + 2} ${height + 2}`}
      role="img"
      aria-label={plate ?? getDeviceModelDisplayName(device)}
    >
      <rect className="body" width={WIDTH} height={height} rx={3} />
      {[EAR / 2, WIDTH - EAR / 2].flatMap((x) => holes.map((y) => <circle key={`${x} ${y}`} cx={x} cy={y} r={3} />))}
      {slits.map((y) => (
        <rect
          key={y}
          className="slit"
          x={EAR + GAP}
          y={y}
          width={Math.max(intakeWidth - GAP, 0)}
          height={SLIT}
          rx={3}
        />
      ))}
      {hasDisplay && (
        <rect
          className="display"
          x={controlsX}
          y={GAP}
          width={displayWidth}
          height={Math.min(height - 2 * GAP, 40)}
          rx={2}
        />
      )}
      {Array.from({ length: keyCount }, (_, at) => (
        <rect
          key={at}
          className="key"
          x={controlsX + displayWidth + GAP + (at % 4) * (KEY + 4)}
          y={GAP + Math.floor(at / 4) * (KEY + 4)}
          width={KEY}
          height={KEY - 4}
          rx={2}
        />
      ))}
      {plate && (
        <text x={WIDTH - EAR - GAP} y={height - GAP} textAnchor="end">
          {plate}
        </text>
      )}
    </svg>
  );
}
