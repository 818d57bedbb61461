// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ConfigType, ConfigUseState, ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { LocaleId } from '../../foundation/messages/localeId';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigListView } from './ConfigListView';
import { createConfig } from './configActions';
import { openConfiguration } from './openConfiguration';

const deviceModel = ConsoleDeviceModel.orlan;
const DEFAULT = { configID: 1, configName: 'DefaultConfig', isDefault: true, deviceModel };
const SHOW = { configID: 2, configName: 'Show', isDefault: false, deviceModel };

vi.mock('./openConfiguration', () => ({ openConfiguration: vi.fn() }));
vi.mock('./configActions', async (importOriginal) => ({
  ...(await importOriginal<typeof import('./configActions')>()),
  createConfig: vi.fn(() => new Promise(() => {})),
}));
vi.mock('../configuration/selectedHabit', () => ({ selectHabitConfig: vi.fn(async () => undefined) }));

beforeEach(async () => {
  await showPageLanguage(LocaleId.enUS);
  CustomConfigStore.setState({ isConfiguring: true, customConfigList: [DEFAULT, SHOW] });
  useConsoleConfigStore.setState({ activeConfig: SHOW as CustomConfig });
  render(<ConfigListView />, { wrapper: PageLanguageProvider });
  return () => {
    cleanup();
    CustomConfigStore.setState(CustomConfigStore.getInitialState(), true);
    useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
  };
});

const readNames = () => screen.getAllByRole('listitem').map(({ textContent }) => textContent);

test('the default configuration follows the language of the page, and all others keep their names', async () => {
  expect(readNames()).toEqual(['DefaultConfig', 'Show']);
  await act(() => showPageLanguage(LocaleId.zhCN));
  expect(readNames()).toEqual(['默认配置', 'Show']);
});

test('the habits stand under the new name of the configuration in use', () => {
  expect(screen.getAllByText('Show')).toHaveLength(2);
  act(() => CustomConfigStore.setState({ customConfigList: [DEFAULT, { ...SHOW, configName: 'Gala' }] }));
  expect([screen.getAllByText('Gala').length, screen.queryByText('Show')]).toEqual([2, null]);
});

test.for([
  ['opens once it has loaded', () => {}, ConfigType.customConfig],
  [
    'stays closed when a habit was chosen meanwhile',
    () => fireEvent.click(screen.getByRole('button', { name: /Custom/ })),
    ConfigType.defalut,
  ],
  ['stays closed when the list was left meanwhile', cleanup, ConfigType.defalut],
] as const)('the editor of a configuration %s', async ([, goOn, configType]) => {
  const usedConfigList = [{ configID: 7, configName: '', isDefault: false, state: ConfigUseState.unuse }];
  act(() => {
    useConsoleConfigStore.setState({ usedConfigList });
    CustomConfigStore.setState({ config: { ...SHOW, areaList: [] } as unknown as CustomConfig });
  });
  let open = (_config: CustomConfig) => {};
  const opening = new Promise<CustomConfig>((resolve) => {
    open = resolve;
  });
  vi.mocked(openConfiguration).mockReturnValueOnce(opening);
  fireEvent.click(screen.getByRole('button', { name: 'Edit' }));
  goOn();
  await act(async () => open(SHOW as CustomConfig));
  expect(CustomConfigStore.getState().configType).toBe(configType);
});

test('a double click makes one new configuration', () => {
  act(() => CustomConfigStore.setState({ defaultConfig: DEFAULT as CustomConfig }));
  for (const _ of [1, 2]) fireEvent.click(screen.getByRole('button', { name: 'New' }));
  expect(createConfig).toHaveBeenCalledOnce();
});

test.for([
  ['is chosen', () => {}, [3]],
  [
    'leaves alone the editor that was opened meanwhile',
    () => fireEvent.click(screen.getByRole('button', { name: 'Edit' })),
    [2],
  ],
] as const)('a new configuration %s', async ([, goOn, opened]) => {
  const config = { ...SHOW, areaList: [] } as unknown as CustomConfig;
  act(() => CustomConfigStore.setState({ defaultConfig: config, config }));
  let end = (_id: number) => {};
  vi.mocked(createConfig).mockReturnValueOnce(
    new Promise((resolve) => {
      end = resolve;
    }),
  );
  vi.mocked(openConfiguration).mockClear();
  fireEvent.click(screen.getByRole('button', { name: 'New' }));
  goOn();
  await act(async () => end(3));
  expect(vi.mocked(openConfiguration).mock.calls.map(([id]) => id)).toEqual(opened);
});

test('a configuration loses its tick with the list of its desk, as another desk may have one with its id', async () => {
  fireEvent.click(screen.getByRole('button', { name: 'Action' }));
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Delete' }));
  fireEvent.click(screen.getByRole('button', { name: 'Show' }));
  const readTicked = () => screen.getByRole('button', { name: 'Show' }).getAttribute('aria-pressed');
  expect(readTicked()).toBe('true');
  act(() => CustomConfigStore.setState({ customConfigList: [] }));
  act(() => CustomConfigStore.setState({ customConfigList: [DEFAULT, SHOW] }));
  expect(readTicked()).toBe('false');
});
