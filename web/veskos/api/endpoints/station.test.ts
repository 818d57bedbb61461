/*
 * Checks which switch effect applies, over a table of open project, stored text and expected
 * effect. Each case installs its own device manager and a fake session storage before it asks.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceManagerBase } from '../../foundation/stores/deviceStores';
import { getProjectSwitchEffect } from './station';

/**
 * The other project comes first, so code that merely took the first entry would fail.
 */
const saved = (data: object) =>
  JSON.stringify([
    { projectId: 'other', data: { time: 100, type: 2 } },
    { projectId: 'mine', data },
  ]);

// In the second case the time 0 gives way to 500, but the type 0 is kept.
test.for([
  ['mine', saved({ time: 800, type: 3 }), { time: 800, type: 3 }],
  ['mine', saved({ time: 0, type: 0 }), { time: 500, type: 0 }],
  [undefined, saved({ time: 800, type: 3 }), { time: 500, type: 1 }],
  ['mine', null, { time: 500, type: 1 }],
  ['mine', '{"damaged', { time: 500, type: 1 }],
] as const)('the switch effect is that of the open project, or the default: case %#', ([identify, stored, effect]) => {
  GlobalInstances.getInstance().setDeviceManager(
    Object.assign(new DeviceManagerBase(), { currentProjectIdentify: identify }),
  );
  vi.stubGlobal('sessionStorage', { getItem: (key: string) => (key === 'effectData' ? stored : null) });
  onTestFinished(() => void vi.unstubAllGlobals());
  expect(getProjectSwitchEffect()).toEqual(effect);
});
