// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigFileList } from './ConfigFileList';

afterEach(() => {
  // The list is unmounted first, so that resetting the store does not redraw it.
  cleanup();
  // The second argument replaces the whole state. A merge would keep fields that the initial state
  // lacks.
  CustomConfigStore.setState(CustomConfigStore.getInitialState(), true);
});

test('the default configuration follows the language of the page, and all others keep their names', async () => {
  await showPageLanguage(LocaleId.enUS);
  const deviceModel = ConsoleDeviceModel.orlan;
  CustomConfigStore.setState({
    customConfigList: [
      { configID: 1, configName: 'DefaultConfig', isDefault: true, deviceModel },
      { configID: 2, configName: 'Show', isDefault: false, deviceModel },
    ],
  });
  render(<ConfigFileList selectedId={undefined} onConfigSelect={vi.fn()} onConfig={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  // No card is selected, ticked or in use here, so the text of an item is its name without labels
  // of buttons or tags.
  const readNames = () => screen.getAllByRole('listitem').map(({ textContent }) => textContent);
  expect(readNames()).toEqual(['DefaultConfig', 'Show']);
  // The list is not rendered anew by the test: the mounted cards must take the new language
  // themselves. Only the entry marked as default changes its name.
  await act(() => showPageLanguage(LocaleId.zhCN));
  expect(readNames()).toEqual(['默认配置', 'Show']);
});
