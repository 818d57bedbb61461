import type { ReactNode } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { findDeviceObstacle, isImportingPictures } from '../../inputs/sources/deviceObstacle';
import { type LibrarySource, toSourceKey } from '../../inputs/sources/librarySource';
import { SourceTile } from './SourceTile';

interface DeviceSectionProps {
  sn: string;
  sources: readonly LibrarySource[];
  isOpen: boolean;
  onToggle(): void;
  /** They stand beside the name while the device can be worked with. */
  tools?: ReactNode;
}

/** The tiles of one device under its name. */
export function DeviceSection({ sn, sources, isOpen, onToggle, tools }: DeviceSectionProps) {
  const formatMessage = useFormatMessage();
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName ?? sn);
  const isImporting = useDeviceValue(sn, DeviceStoreKey.pictureProgress, isImportingPictures);
  const obstacleId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => findDeviceObstacle(device, isImporting));
  const obstacle = obstacleId && formatMessage({ id: obstacleId }, { selectDeviceName: name });

  return (
    <section className="device-sources" data-device={sn} aria-label={name}>
      <header>
        <button type="button" className="source-device-item" aria-expanded={isOpen} title={name} onClick={onToggle}>
          <KitIcon type={isOpen ? 'icon-arrow-down-s-line' : 'icon-arrow-right-s-line'} />
          <KitIcon type="icon-shebeiicon" />
          <span>{name}</span>
        </button>
        {obstacle ? <span className="obstacle">{obstacle}</span> : isOpen && tools}
      </header>
      {isOpen && sources.length === 0 && <p>{formatMessage({ id: 'input-source-empty' })}</p>}
      {isOpen && sources.length > 0 && (
        <ul>
          {sources.map((source) => (
            <SourceTile key={toSourceKey(source)} source={source} obstacle={obstacle} />
          ))}
        </ul>
      )}
    </section>
  );
}
