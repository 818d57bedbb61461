// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import type { OpenedProjectFile } from '../../device/project/projectFiles';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { ProjectMenu } from './ProjectMenu';

vi.mock('../../devices/projectFile/ImportProjectDialog', () => ({
  ImportProjectDialog: ({ file }: { file: OpenedProjectFile }) => <p role="dialog">{file.filePath}</p>,
}));

test('a project file that is chosen while another one is imported does not take its place', async () => {
  await showPageLanguage(LocaleId.enUS);
  // Each call to the bridge leaves its resolver here and stays pending, so the test decides when
  // and in which order the answers come.
  const answers: ((answer: object) => void)[] = [];
  const projectImport = () => new Promise((resolve) => answers.push(resolve));
  Object.assign(window, { desktopBridge: { projectImport } });
  // The menu is unmounted before the bridge and the store are reset, so it does not render against
  // the reset values. The true replaces the whole state instead of merging into it.
  onTestFinished(() => {
    cleanup();
    Reflect.deleteProperty(window, 'desktopBridge');
    useProjectDeviceStore.setState(useProjectDeviceStore.getInitialState(), true);
  });
  serviceConnectionAtom.set({ state: 'connected' });
  // The import item exists only while a project is open, and it is enabled only while the service
  // is connected.
  useProjectDeviceStore.setState({ project: { identify: 'PRJ1', name: 'Main stage', snList: [] } });
  render(<ProjectMenu />, { wrapper: PageLanguageProvider });
  // Both requests are made before either is answered. That is how a second file can arrive while
  // the first is shown.
  for (const _ of [1, 2]) {
    fireEvent.click(screen.getByRole('button'));
    fireEvent.click(await screen.findByRole('menuitem', { name: /Import project file/ }));
  }
  for (const [place, answer] of answers.entries()) {
    const jsonInfo = { name: 'Show', devices: [{ sn: 'A' }] };
    // The first answer carries /0.vprj and the second /1.vprj, so the path in the dialog tells
    // which one was kept.
    await act(async () => answer({ code: 0, data: { filePath: `/${place}.vprj`, jsonInfo } }));
  }
  expect(answers).toHaveLength(2);
  expect((await screen.findByRole('dialog')).textContent).toBe('/0.vprj');
});
