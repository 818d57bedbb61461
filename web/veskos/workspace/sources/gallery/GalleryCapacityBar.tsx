/*
 * Draws a bar and a text in MB for the space that one kind of picture uses on a device, both fed
 * by the same section of the device store.
 */
import { Progress } from 'antd';
import { PictureType } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

/** How much of a device's space for pictures is in use. OSD pictures have a space of their own. */
export function GalleryCapacityBar({ sn, kind }: { sn: string; kind: PictureType }) {
  const formatMessage = useFormatMessage();
  // All kinds but OSD share one space, so their bars show the same numbers.
  const key = kind === PictureType.OSD ? DeviceStoreKey.osdPictureCapacity : DeviceStoreKey.pictureCapacity;
  const { usedCapacity = 0, totalCapacity = 0 } = useDeviceSection(sn, key) ?? {};
  // With 50 of 200 MB in use this is 25. An unknown total counts as 0 and gives an empty bar
  // instead of a division by zero.
  const percent = totalCapacity > 0 ? (100 * usedCapacity) / totalCapacity : 0;
  const label = formatMessage({ id: 'gallery-capacity' });
  return (
    <span className="capacity" title={label}>
      <Progress percent={percent} showInfo={false} strokeLinecap="square" size={[72, 13]} aria-label={label} />
      {`${usedCapacity}MB/${totalCapacity}MB`}
    </span>
  );
}
