import { expect, it, test } from 'vitest';
import { DeviceOnlineState, DeviceBusinessState as State } from '../../foundation/enums/device';
import { type DeviceAtWork, FORBIDDEN_BY, findObstacle, type Work } from './obstacles';

const WORKS = Object.keys(FORBIDDEN_BY) as Work[];
const STATES = Object.values(State).filter((state) => typeof state === 'number');
const SHOW = ['switch', 'edit', 'layout', 'setting'] as const;

const listBarred = (...devices: DeviceAtWork[]) => WORKS.filter((work) => findObstacle(work, devices));

it.each<[string, DeviceAtWork, Work[]]>([
  ['is free', { status: State.businessFree }, []],
  ['failed its self-check', { status: State.isCPSelfCheckException }, []],
  ['is away', { online: DeviceOnlineState.offline }, WORKS],
  ['is upgraded', { status: State.underUpgrade }, [...SHOW, 'upkeep']],
  ['fades a screen', { status: State.isTake }, ['upkeep']],
  ['packs its logs', { status: State.isInTheCompressedLog }, ['upkeep']],
  ['stands by', { status: State.isStandby }, ['upkeep']],
  ['previews key frames', { status: State.isBusy, subStatus: [State.isPreviewKeyFraming] }, ['edit', 'upkeep']],
  ['is unknown', {}, []],
])('a device that %s keeps the operator from the right kinds of work', (_, device, works) => {
  expect(listBarred(device)).toEqual(works);
});

test('the table counts for each of these devices, and one that can do the work is enough', () => {
  for (const status of STATES) expect(listBarred({ status }, { status: State.businessFree })).toEqual([]);
  expect(findObstacle('layout', [])).toBeUndefined();
  const away = { online: DeviceOnlineState.offline };
  expect(findObstacle('switch', [away, { status: State.underUpgrade }])).toEqual({
    device: away,
    reasonId: 'del-current-device-msg',
  });
});
