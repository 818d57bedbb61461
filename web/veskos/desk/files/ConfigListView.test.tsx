// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { LocaleId } from '../../foundation/messages/localeId';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigListView } from './ConfigListView';

const deviceModel = ConsoleDeviceModel.orlan;
const DEFAULT = { configID: 1, configName: 'DefaultConfig', isDefault: true, deviceModel };
const SHOW = { configID: 2, configName: 'Show', isDefault: false, deviceModel };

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
