import { useMemo } from 'react';
import type { ViewWindow } from '../scene/canvasScene';
import { mapRect } from '../view/windowPlacement';

const PER_CENT = { x: 0, y: 0, width: 100, height: 100 };

/** The names of a screen's outputs, each in the lower corner of its output, where that is large enough. */
export function OutputNames({ window: { outputs, bounds } }: { window: ViewWindow }) {
  return useMemo(() => {
    const spansDevices = outputs.some(({ deviceName }) => deviceName !== outputs[0]?.deviceName);
    return outputs.map(({ id, name, deviceName, layout, isOverResource, isUnknown }) => {
      const { x, y, width, height } = mapRect({ from: bounds, to: PER_CENT }, layout);
      const style = { left: `${x}%`, top: `${y}%`, width: `${width}%`, height: `${height}%` };
      return (
        <div key={id} className="output" data-over-resource={isOverResource} data-unknown={isUnknown} style={style}>
          {name && <span className="ellipsis">{spansDevices ? `${deviceName} · ${name}` : name}</span>}
        </div>
      );
    });
  }, [outputs, bounds]);
}
