import { expect, test } from 'vitest';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { handleDeviceSelectClick, handleDragStartPoint } from './deviceSelection';

const GROUP = { devices: [{ sn: 'A' }, { sn: 'B' }] };
const plain = { ctrlKey: false, shiftKey: false };
const ctrl = { ...plain, ctrlKey: true };
const shift = { ...plain, shiftKey: true };

test.for([
  [plain, { sn: 'B' }, 'B'],
  [plain, GROUP, 'A B'],
  [ctrl, { sn: 'B' }, 'A C B'],
  [shift, { sn: 'C' }, 'A'],
  [ctrl, GROUP, 'A C'],
] as const)('a click with %j on %j selects %s', ([event, node, expected]) => {
  useDeviceListStore.setState({ selectedDeviceSN: ['A', 'C'] });
  handleDeviceSelectClick(event, { sn: 'X' }, true);
  handleDeviceSelectClick(event, node);
  expect(useDeviceListStore.getState().selectedDeviceSN.join(' ')).toBe(expected);
});

test('a drag starts where the pointer or the first finger is', () => {
  const startOf = (event: object) =>
    handleDragStartPoint({ active: { id: 7, data: 'A' }, activatorEvent: event as Event });
  expect(startOf({ clientX: 3, clientY: 4 })).toEqual({ activeId: '7', activeData: 'A', startPoint: { x: 3, y: 4 } });
  expect(startOf({ touches: [{ clientX: 5, clientY: 6 }] }).startPoint).toEqual({ x: 5, y: 6 });
  expect(startOf({ key: 'Enter' }).startPoint).toEqual({ x: 0, y: 0 });
});
