import { useMemo } from 'react';
import { toPlaceStyle } from '../../../foundation/ui/toPlaceStyle';
import type { ViewWindow } from '../scene/canvasScene';

/** The names of a screen's outputs, each in the lower corner of its output, where that is large enough. */
export function OutputNames({ window: { outputs, bounds } }: { window: ViewWindow }) {
  return useMemo(() => {
    const spansDevices = outputs.some(({ deviceName }) => deviceName !== outputs[0]?.deviceName);
    return outputs.map(({ id, name, deviceName, layout, isOverResource, isUnknown }) => {
      return (
        <div
          key={id}
          className="output"
          data-over-resource={isOverResource}
          data-unknown={isUnknown}
          style={toPlaceStyle(layout, bounds)}
        >
          {name && <span className="ellipsis">{spansDevices ? `${deviceName} · ${name}` : name}</span>}
        </div>
      );
    });
  }, [outputs, bounds]);
}
