import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import type { LibrarySource } from '../../inputs/sources/librarySource';

const CROP_MIN_SIZE = 64;

interface CropFieldsProps {
  source: LibrarySource;
  size: Size;
  area: Rectangle;
  onChange(area: Rectangle): void;
}

const toPercent = (part: number, whole: number) => `${(100 * part) / whole}%`;

/** A part of an input in its pixels, marked on its picture. A corner that moves in takes from the size. */
export function CropFields({ source, size, area, onChange }: CropFieldsProps) {
  const formatMessage = useFormatMessage();
  const fields: [key: keyof Rectangle, label: MessageId, min: number, max: number][] = [
    ['x', 'edit-layer-source-crop-x', 0, size.width - CROP_MIN_SIZE],
    ['y', 'edit-layer-source-crop-y', 0, size.height - CROP_MIN_SIZE],
    ['width', 'edit-layer-source-crop-w', CROP_MIN_SIZE, size.width - area.x],
    ['height', 'edit-layer-source-crop-h', CROP_MIN_SIZE, size.height - area.y],
  ];

  function change({ x, y, width, height }: Rectangle): void {
    onChange({ x, y, width: Math.min(width, size.width - x), height: Math.min(height, size.height - y) });
  }

  return (
    <div className="crop-fields">
      <div className="whole" style={{ aspectRatio: size.width / size.height }}>
        <SourcePicture {...source} />
        <span
          style={{
            left: toPercent(area.x, size.width),
            top: toPercent(area.y, size.height),
            width: toPercent(area.width, size.width),
            height: toPercent(area.height, size.height),
          }}
        />
      </div>
      {fields.map(([key, id, min, max]) => (
        <div key={key} className="field" data-field={key}>
          <span>{formatMessage({ id })}</span>
          <KitInputNumber
            aria-label={formatMessage({ id })}
            style={{ width: '100%' }}
            suffix="px"
            min={min}
            max={max}
            value={area[key]}
            onComplete={(value) => change({ ...area, [key]: value })}
          />
        </div>
      ))}
    </div>
  );
}
