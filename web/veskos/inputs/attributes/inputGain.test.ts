import { expect, test, vi } from 'vitest';
import { A, startLiveLayers } from '../../../../tests/support/liveLayers';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { findInterface } from '../../device/timing/connectorLabel';
import { inputGainSection } from './inputGain';

vi.mock('../../foundation/logging/logger');

const [HDMI, SDI] = [3, 4];

const read = (interfaceId: number) => {
  const { inputDriver, ...record } = findInterface(A, interfaceId) ?? expect.unreachable();
  return { ...record, inputDriver, sn: A };
};
const listFields = (input: ReturnType<typeof read>) =>
  Object.fromEntries(readFields(inputGainSection, [input]).map(({ unique, value }) => [unique, value]));

test('an input offers the levels that its card has, and one that has told none begins with the factory levels', async () => {
  const page = await startLiveLayers();
  const choose = (path: string, value: number) => {
    const field = inputGainSection.fields.find((one) => one.path === path) ?? expect.unreachable();
    return inputGainSection.setting.set([read(HDMI)], changeField(field, value) ?? expect.unreachable());
  };
  const held = () => page.device(A).interfaceList.find(({ interfaceId }) => interfaceId === HDMI)?.inputDriver;

  expect(listFields(read(SDI))).toEqual({});
  // Without values of its own the input shows the usual ones. CDRLevel is missing because this
  // card does not offer it.
  expect(listFields({ ...read(HDMI), inputDriver: undefined })).toEqual({ driverMode: 1, swingLevel: 1, EQLevel: 1 });
  expect(await choose('EQLevel', 7)).toBe(true);
  expect(await choose('driverMode', 0)).toBe(true);
  // Only two values were chosen, yet the device holds all four, including the CDRLevel that no
  // field shows.
  expect(held()).toEqual({ driverMode: 0, swingLevel: 1, CDRLevel: 1, EQLevel: 7 });
  // Mode 0 hides swingLevel, though the device keeps its value.
  expect(listFields(read(HDMI))).toEqual({ driverMode: 0, EQLevel: 7 });

  // No report tells that another console has set a level.
  page.send(A, 'PUT interface/input/driver', [{ interfaceId: HDMI, EQLevel: 4 }]);
  // Changing the mode must keep the 4 set elsewhere. Sending the 7 that was last known here would
  // undo the other console's change.
  expect(await choose('driverMode', 1)).toBe(true);
  expect(held()).toEqual({ driverMode: 1, swingLevel: 1, CDRLevel: 1, EQLevel: 4 });
});
