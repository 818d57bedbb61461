import '../../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { getLinkedInterfaces } from '../../../device/connectors/deviceInputs';
import { handleEditConfirm, shareLinkSources } from '../../../device/link/linkGroupCommands';
import { NO_LINK_GROUP } from '../../../device/link/linkGroupStore';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { DeviceCards } from './DeviceCards';

const [A, B] = ['SIM30006A', 'SIM30006B'];

test('an input that another switcher shares is none of the own cards', async () => {
  await startLiveConsole();
  onTestFinished(cleanup);
  setPageLanguage(LocaleId.enUS);
  const { container } = render(<DeviceCards sn={B} />, { wrapper: PageLanguageProvider });
  const before = container.textContent;
  expect(before).toMatch(/\d/);
  await handleEditConfirm({
    ...{ linkName: 'Stage', isEdit: false, currentGroupName: '', selectedLinkInfo: NO_LINK_GROUP },
    selectedDevices: [A, B].map((sn) => ({ sn })),
    onSuccess() {},
  });
  await shareLinkSources([1], A);
  await expect.poll(() => getLinkedInterfaces(B)).toHaveLength(1);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(container.textContent).toBe(before);
});
