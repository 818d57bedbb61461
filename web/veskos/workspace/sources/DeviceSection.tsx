import type { ComponentProps } from 'react';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { type LibrarySource, toSourceKey } from '../../inputs/sources/librarySource';
import { DeviceFold } from './DeviceFold';
import { SourceTile } from './SourceTile';

interface DeviceSectionProps extends Omit<ComponentProps<typeof DeviceFold>, 'children'> {
  sources: readonly LibrarySource[];
}

/** The tiles of one device under its name. */
export function DeviceSection({ sources, ...fold }: DeviceSectionProps) {
  const describeEmpty = useEmptyText([fold.sn]);
  return (
    <DeviceFold {...fold}>
      {(obstacle) =>
        sources.length === 0 ? (
          <p>{describeEmpty('input-source-empty')}</p>
        ) : (
          <ul>
            {sources.map((source) => (
              <SourceTile key={toSourceKey(source)} source={source} obstacle={obstacle} />
            ))}
          </ul>
        )
      }
    </DeviceFold>
  );
}
