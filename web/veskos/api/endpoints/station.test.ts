import { expect, onTestFinished, test, vi } from 'vitest';
import { registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { getProjectSwitchEffect } from './station';

const saved = (data: object) =>
  JSON.stringify([
    { projectId: 'other', data: { time: 100, type: 2 } },
    { projectId: 'mine', data },
  ]);

test.for([
  [['', 'mine', 'other'], saved({ time: 800, type: 3 }), { time: 800, type: 3 }],
  [['mine'], saved({ time: 0, type: 0 }), { time: 500, type: 0 }],
  [[''], saved({ time: 800, type: 3 }), { time: 500, type: 1 }],
  [['mine'], null, { time: 500, type: 1 }],
  [['mine'], '{"damaged', { time: 500, type: 1 }],
] as const)('the switch effect is that of the first project, or the default: case %#', ([projects, stored, effect]) => {
  const devices = projects.map((identify, place) => ({ sn: `SN${place}`, projectInfo: { identify } }));
  onTestFinished(registerDeviceDirectory({ listDevices: () => devices }));
  vi.stubGlobal('sessionStorage', { getItem: (key: string) => (key === 'effectData' ? stored : null) });
  onTestFinished(() => void vi.unstubAllGlobals());
  expect(getProjectSwitchEffect()).toEqual(effect);
});
