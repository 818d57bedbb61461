import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { keptDocuments } from '../../../device/reports/serviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { fileListState } from '../../../foundation/stores/consoleAtoms';
import type { SmartFile } from '../../../foundation/types/consoleSettings';
import { toggleDocument } from './toggleDocument';

test('the smart screen has one open document, and keeps it when another one does not open', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'sparse' });
  service.happen(({ state }) => {
    state.smartFiles = [1, 2].map((id) => ({ ...(state.smartFiles[0] as SmartFile), id, openStatus: OnOff.off }));
  });
  await keptDocuments.read();
  const toggle = (id: number) => {
    const file = fileListState.get().fileList.find((one) => one.id === id);
    return toggleDocument(file as SmartFile);
  };
  const readOpen = () => service.state.smartFiles.filter(({ openStatus }) => openStatus).map(({ id }) => id);
  const shown = () =>
    fileListState
      .get()
      .fileList.filter(({ openStatus }) => openStatus)
      .map(({ id }) => id);

  expect([await toggle(1), readOpen()]).toEqual([true, [1]]);
  await expect.poll(shown).toEqual([1]);
  const endpoint = 'PUT vexhub/video-station/file/smart-file-update';
  service.faults.add({ kind: 'refusal', code: 1, endpoint, times: 1 });
  expect([await toggle(2), readOpen()]).toEqual([false, [1]]);
  expect([await toggle(2), readOpen()]).toEqual([true, [2]]);
  await expect.poll(shown).toEqual([2]);
  expect([await toggle(2), readOpen()]).toEqual([true, []]);

  await expect.poll(shown).toEqual([]);
  expect(await Promise.all([toggle(1), toggle(2)])).toEqual([true, true]);
  expect(readOpen(), 'the last wish counts').toEqual([2]);
});
