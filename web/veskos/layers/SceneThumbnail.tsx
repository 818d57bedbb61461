import type { Rectangle } from '../../common/geometry/shapes';
import { getStandInPicture, toCssGradient } from '../device/sources/standInPicture';
import { OnOff } from '../foundation/enums/screen';
import type { SourceReference } from '../foundation/types/layer';
import './sceneThumbnail.css';

export interface ThumbnailLayer {
  sn: string;
  layerId: number;
  zorder: number;
  enable?: OnOff;
  window: Rectangle;
  source: { general: SourceReference };
}

const toPercent = (part: number, whole: number) => `${(100 * part) / whole}%`;

/**
 * A small picture of the layers on a screen, in the proportions of the screen. It fills its parent, which must have a
 * size of its own.
 */
export function SceneThumbnail({ screen, layers }: { screen: Rectangle; layers: readonly ThumbnailLayer[] }) {
  const ratio = screen.width / screen.height;
  const shown = layers.filter(({ enable }) => enable !== OnOff.off).sort((a, b) => a.zorder - b.zorder);
  return (
    <span className="scene-thumbnail" aria-hidden>
      {ratio > 0 && (
        <span style={{ aspectRatio: ratio, width: `min(100cqw, 100cqh * ${ratio})` }}>
          {shown.map(({ sn, layerId, window, source }) => (
            <span
              key={`${sn} ${layerId}`}
              style={{
                left: toPercent(window.x - screen.x, screen.width),
                top: toPercent(window.y - screen.y, screen.height),
                width: toPercent(window.width, screen.width),
                height: toPercent(window.height, screen.height),
                background: toCssGradient(getStandInPicture(sn, source.general)),
              }}
            />
          ))}
        </span>
      )}
    </span>
  );
}
