// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { ConfigManage } from '../../../veskos/foundation/config/runtimeConfig';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import type { SmallDesk } from '../../stores/miniPageStore';
import { ComputerBinding } from './ComputerBinding';

/**
 * The mock factory is hoisted above the imports, so the function it hands out has to be created by
 * `vi.hoisted` to exist by then.
 */
const { request } = vi.hoisted(() => ({ request: vi.fn(async () => ({ code: 0, message: '', data: '' })) }));
vi.mock('../../client/request', () => ({ request }));
afterEach(cleanup);

test('who agrees to take a desk over never frees it, though it was bound here meanwhile', async () => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  ConfigManage.getInstance().setPCUUID('here');
  const draw = (uuid: string, obstacle?: 'device-is-busy') => (
    <ComputerBinding desk={{ sn: 'DESK' } as SmallDesk} binding={{ uuid, deviceSn: '' }} obstacle={obstacle} />
  );
  // This computer is `here`, so a binding to `other` counts as foreign, and the click opens the
  // question instead of sending a request.
  const { rerender } = render(draw('other'));
  fireEvent.click(screen.getByRole('button'));
  rerender(draw('here', 'device-is-busy'));
  expect(screen.getByRole('button', { name: 'OK' })).toHaveProperty('disabled', true);
  rerender(draw('here'));
  // The asynchronous `act` lets the promise of the request settle before the assertion. By now the
  // binding says `here`, so a toggle would ask for release, whereas the body with `uuid: 'here'`
  // shows a request to bind.
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'OK' })));
  expect(request).toHaveBeenCalledWith(
    'POST video-station/client-binding',
    expect.objectContaining({ body: { sn: 'DESK', uuid: 'here' } }),
  );
});
