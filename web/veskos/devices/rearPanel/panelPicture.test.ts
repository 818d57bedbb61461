/*
 * Checks how states reach the watchers of a PanelPicture, how a group id is resolved into
 * interfaces, and how an icon key is composed.
 */
import { expect, test, vi } from 'vitest';
import { InterfaceType, SignalState } from '../../foundation/enums/interface';
import { logger } from '../../foundation/logging/logger';
import { buildInterfaceIconKey, findTargetInterfaces, PanelPicture, showSignalStates } from './panelPicture';

/**
 * The last connector has no id, so it has no element to update and is passed over.
 */
const connectors = [
  { uuid: '0-30982-0', state: SignalState.haveSignal },
  { uuid: '0-30982-1', state: SignalState.superLoad },
  { state: SignalState.haveSignal },
];

test('each connector hears of its own state alone', () => {
  const picture = new PanelPicture();
  const onChange = vi.fn();
  picture.watch('0-30982-0', onChange);
  const show = (override?: string) =>
    showSignalStates({ subcards: [{ connectors }] }, 'uuid', override, 'state', picture);
  show();
  show();
  expect([picture.read('0-30982-0'), picture.read('0-30982-1')]).toEqual(['haveSignal', 'superload']);
  // The second call brings the same state, which is not announced again.
  expect(onChange).toHaveBeenCalledOnce();
  show('superLoad');
  expect(picture.read('0-30982-0')).toBe('superload');
});

test('a group stands for those of its connectors that are there', () => {
  // The lookups below without a usable id or without a device log a warning, which is kept out of
  // the test output.
  vi.spyOn(logger, 'warn').mockImplementation(() => {});
  const device = { subcards: [{ connectors: [{ uuid: '4-31044-4' }, { uuid: '4-31044-6' }] }] };
  const find = (target: string, data: typeof device | undefined = device) =>
    findTargetInterfaces(target, data).map(({ uuid }) => uuid);
  expect(find('4-31044-4')).toEqual(['4-31044-4']);
  // The numbers after the colon replace the one before it. Connector 5 is not on the card, so it
  // is dropped and only 6 remains.
  expect(find('4-31044-4:5-6')).toEqual(['4-31044-6']);
  // Null stands for the missing device here, because undefined would bring in the default
  // parameter.
  expect([find('9-9-9'), find(':4'), find('4-31044-4', null as never)]).toEqual([[], [], []]);
});

test.each([
  [true, true, 'interfaces-HDMI-HDMI_line_noSignal'],
  [false, false, 'interfaces-HDMI-v-HDMI_noSignal'],
])('horizontal %s, outlined %s: the icon is %s', (isHorizontal, isOutlined, key) => {
  expect(buildInterfaceIconKey(InterfaceType.HDMI_2_0, 'noSignal', isHorizontal, isOutlined)).toBe(key);
});
