// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { InterfaceCategory } from '../../foundation/enums/interface';
import type { DeviceWithCards } from '../cards/slotData';
import { useDeviceSlotData } from './useDeviceSlotData';

function withInput(alias: string) {
  const auxiliaryInfo = { alias, connectorInfo: { interfaceType: InterfaceCategory.Input } };
  return { subcards: [{ slotId: 7, connectors: [{ interfaceId: 5, index: 0, auxiliaryInfo }] }] } as DeviceWithCards;
}

test('slot data follow the device, and stay while there is none', () => {
  // The device's record is a new object each time, as in a view that builds the record whenever it is drawn.
  const { result, rerender } = renderHook((alias) => useDeviceSlotData(alias ? withInput(alias) : undefined), {
    initialProps: '',
  });
  expect(result.current.inputSlotData).toEqual([]);
  rerender('IN 3-1');
  const shown = result.current;
  expect(shown.inputSlotData).toEqual([{ name: 'IN 3', connectors: [{ interfaceId: 5, index: 0 }] }]);
  rerender('');
  expect(result.current).toBe(shown);
  rerender('HDMI');
  expect(result.current.inputSlotData[0]?.name).toBe('IN 8');
});
