// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openSmallDeskSwitcher } from '../../../../../tests/support/smallDeskSwitcher';
import { configureKit } from '../../../../kit/config/kitSettings';
import { ScreenType } from '../../../../veskos/foundation/enums/screen';
import { PAGE_MESSAGES_EN_US } from '../../../messages/dictionaries';
import { useSwitcherStore } from '../switcher/switcherStore';
import { AttributesRegion } from './AttributesRegion';

const carry = vi.hoisted(() => ({ out: (_name: string, _options: object): unknown => undefined }));
vi.mock('../../../client/request', () => ({
  request: async (name: string, options: object) => carry.out(name, options),
}));

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

test('the backup of a screen on several devices names its reach, and goes back when it is refused', async () => {
  const { carryOut, refusals, sent, wing } = openSmallDeskSwitcher();
  carry.out = carryOut;
  const led = { ...wing, screenIdObj: { ...wing.screenIdObj, type: ScreenType.LED } };
  useSwitcherStore.setState({ selectedLayerIds: [], screens: [{ ...led, snList: ['SIM30006A'] }] });
  render(<AttributesRegion obstacle={undefined} isBig={false} />);
  const note = /^This screen lies on several devices/;
  expect(screen.queryByText(note)).toBeNull();
  act(() => useSwitcherStore.setState({ screens: [{ ...led, snList: ['SIM30006A', 'OTHER'] }] }));
  expect(screen.getByText(note)).toBeDefined();

  refusals.add('PUT vexhub/screen/netport-backup');
  const backup = screen.getByRole('switch', { name: 'Port Backup' });
  await act(async () => fireEvent.click(backup));
  expect([sent, backup.getAttribute('aria-checked')]).toEqual([['PUT vexhub/screen/netport-backup'], 'false']);
});
