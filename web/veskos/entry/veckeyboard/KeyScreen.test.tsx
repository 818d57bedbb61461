import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { KeyLights } from '../../../../simulator/desk/KeyLights';
import { showModel } from '../../../../simulator/model/desk/keys/panel';
import type { SimulatedService } from '../../../../simulator/SimulatedService';
import { connectPage } from '../../../../tests/support/connectedPage';
import { sockets } from '../../../../tests/support/pageSockets';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { KeyScreen } from './KeyScreen';

// The page still reads and sends when a test has ended, and would write lines about that.
vi.mock('../../foundation/logging/logger');
vi.mock('../../device/protocol/WsWorker', () => import('../../../../tests/support/pageSockets'));
vi.mock('../../desk/companion/joinRelay', () => ({ joinRelay: () => ({ stop() {} }) }));

afterEach(cleanup);

/** Has the service report all keys of its desk. */
function tellKeys(service: SimulatedService): void {
  const [{ tag, body } = expect.unreachable()] = new KeyLights(service).greet();
  sockets.at(-1)?.emit('DATA_REPORT_CHANGE', { tag, protocolHeader: {}, protocolData: body });
}

test.each([
  [ConsoleType.orlan, true],
  [ConsoleType.orlanpro, false],
  [ConsoleType.pc, false],
])('beside a console with a small desk, the keys of %s work: %s', async (runtime, works) => {
  const { service } = await connectPage();
  await showPageLanguage(LocaleId.enUS);
  ConfigManage.getInstance().setConfig({ ...cfg, ...ConfigManage.getCfg(), runtime });
  useConsoleConfigStore.setState({ consoleType: runtime });
  service.happen(({ state }) => showModel(state.desk, ConsoleDeviceModel.orlan));
  const { container } = render(<KeyScreen />, { wrapper: PageLanguageProvider });
  act(() => {
    sockets.at(-1)?.emit('CONNECTION_CHANGE', true);
    tellKeys(service);
  });
  const readAlerts = () => screen.queryAllByRole('alert').map(({ textContent }) => textContent);
  await expect.poll(readAlerts).toEqual(works ? [] : [expect.stringContaining('another model')]);
  expect(container.querySelector('.stage')?.hasAttribute('inert')).toBe(!works);
});

test('the keys go dark when the console beside them turns to a desk of another model, and come back with the old one', async () => {
  const { service } = await connectPage();
  const runtime = ConsoleType.orlanpro;
  ConfigManage.getInstance().setConfig({ ...cfg, ...ConfigManage.getCfg(), runtime });
  useConsoleConfigStore.setState({ consoleType: runtime });
  const { container } = render(<KeyScreen />, { wrapper: PageLanguageProvider });
  act(() => sockets.at(-1)?.emit('CONNECTION_CHANGE', true));
  const isDark = () => container.querySelector('.stage')?.hasAttribute('inert');
  expect(isDark()).toBe(true);
  for (const model of [runtime, ConsoleType.orlan, runtime] as const) {
    service.happen(({ state }) => showModel(state.desk, ConsoleDeviceModel[model]));
    act(() => tellKeys(service));
    await expect.poll(isDark).toBe(model !== runtime);
  }
});
