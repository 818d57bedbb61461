import type { ComponentProps } from 'react';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type LibrarySource, toSourceKey } from '../../inputs/sources/librarySource';
import { DeviceFold } from './DeviceFold';
import { SourceTile } from './SourceTile';

interface DeviceSectionProps extends Omit<ComponentProps<typeof DeviceFold>, 'children'> {
  sources: readonly LibrarySource[];
}

/** The tiles of one device under its name. */
export function DeviceSection({ sources, ...fold }: DeviceSectionProps) {
  const formatMessage = useFormatMessage();
  return (
    <DeviceFold {...fold}>
      {(obstacle) =>
        sources.length === 0 ? (
          <p>{formatMessage({ id: 'input-source-empty' })}</p>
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
