import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { LocaleId } from '../../../foundation/messages/localeId';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, showPageLanguage } from '../../../foundation/ui/PageLanguage';
import { DialogHost } from './DialogHost';
import { openDialog, openDialogAtom } from './openDialog';

afterEach(cleanup);

test('what another console has renamed keeps that name when the rename dialog is confirmed with nothing typed', async () => {
  const { other, device } = await startLiveConsole();
  await showPageLanguage(LocaleId.enUS);
  render(<DialogHost />, { wrapper: PageLanguageProvider });
  const confirm = async () => {
    fireEvent.click(document.querySelector('.action-dialog .ant-btn-primary') ?? expect.unreachable());
    await expect.poll(() => openDialogAtom.get()).toBeUndefined();
  };
  act(() => openDialog({ kind: 'renameDevice', sn: A }));
  other('PUT node/general', { sn: A, body: { nodeId: readDeviceBaseInfo(A)?.nodeId, general: { name: 'Left rack' } } });
  await expect.poll(() => screen.getByRole<HTMLInputElement>('textbox').value).toBe('Left rack');
  await confirm();
  expect(device(A).baseInfo.deviceName).toBe('Left rack');

  act(() => openDialog({ kind: 'renameProject' }));
  const project = useProjectDeviceStore.getState().project ?? expect.unreachable();
  other('PUT vexhub/project', { body: { ...project, name: 'Gala' } });
  await confirm();
  expect(other('GET vexhub/project').list.find(({ identify }) => identify === project.identify)?.name).toBe('Gala');
});
