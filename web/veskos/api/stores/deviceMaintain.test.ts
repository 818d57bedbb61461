/*
 * Checks when the maintenance store calls its subscribers, how display patches merge and what a
 * reset keeps. All tests work on the one store of the module, which is put back to its initial
 * state before each of them.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { DeviceOperateResult, DeviceOperateType } from '../../foundation/enums/tasks';
import {
  resetDeviceMaintain,
  setDataSource,
  setMaintainDisplayPatch,
  useDeviceMaintainStore as store,
} from './deviceMaintain';

/**
 * Gives a new object on each call, so equal rows can only be recognised by their content.
 */
const row = () => ({ key: 'A', sn: 'A', deviceTypeName: 'Box' });

beforeEach(() => store.setState(store.getInitialState(), true));

test('equal rows and a patch without a device tell nobody, and patches add up for each device', () => {
  setDataSource([row()]);
  const listener = vi.fn();
  // Subscribes after the first rows are set, so that change is not counted.
  onTestFinished(store.subscribe(listener));
  setDataSource([row()]);
  setMaintainDisplayPatch('', { version: '1' });
  expect(listener).not.toHaveBeenCalled();

  setMaintainDisplayPatch('A', { version: '1', ip: 'here' });
  setMaintainDisplayPatch('B', { version: '2' });
  // The later version replaces the earlier one, while the `ip` of the first patch stays.
  setMaintainDisplayPatch('A', { version: '3' });
  expect(store.getState().maintainDisplayPatch).toEqual({ A: { version: '3', ip: 'here' }, B: { version: '2' } });
});

test('a reset keeps only the work that is still running', () => {
  const running = {
    upgradeProgress: { A: { operateType: DeviceOperateType.UPGRADE, result: DeviceOperateResult.UPGRADING, rate: 40 } },
    inspectSn: 'B',
    inspectProgress: 70,
  };
  store.setState({ ...running, dataSource: [row()], filteredValue: ['Box'] });
  resetDeviceMaintain();
  expect(store.getState()).toEqual({ ...store.getInitialState(), ...running });
});
