import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { getProjectDataByPath } from '../../../../core/back/files/projectFiles';
import { makeFolder } from '../../../../tests/support/isolatedRun';
import { startLivePage } from '../../../../tests/support/livePage';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { openProject } from '../../device/project/projectActions';
import { exportOpenProject } from './projectFileCommands';

test('a file gets the project that was open when its target was asked for, whatever is opened meanwhile', async () => {
  const { toasts } = await startLivePage();
  const filePath = join(makeFolder(), 'show.vprj');
  const { project, projectList } = useProjectDeviceStore.getState();
  const other = projectList.find(({ identify }) => identify !== project?.identify);
  const desktopBridge = {
    async saveFile() {
      expect(openProject(other?.identify ?? '')).toBe(true);
      return { code: 0, data: { filePath } };
    },
  };
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge }));
  onTestFinished(() => void vi.unstubAllGlobals());
  await exportOpenProject();
  expect(toasts.at(-1)).toBe('Project file exported.');
  expect(await getProjectDataByPath(filePath)).toMatchObject({ data: { jsonInfo: { name: project?.name } } });
});
