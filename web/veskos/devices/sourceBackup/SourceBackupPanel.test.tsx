import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { LayerSourceType } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { getSourceBackup } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { SourceBackupPanel } from './SourceBackupPanel';
import type { SourcePickerProps } from './SourcePicker';

vi.mock('../attributes/AttributePanel', () => ({
  AttributePanel: ({ children }: { children: ReactNode }) => children,
}));
vi.mock('./SourcePicker', () => ({
  SourcePicker: ({ label, listChoices, onChoose }: Pick<SourcePickerProps, 'label' | 'listChoices' | 'onChoose'>) =>
    listChoices().map((choice) => (
      <button key={choice.key} type="button" onClick={() => onChoose(choice)}>
        {`${label}: ${choice.source.name}`}
      </button>
    )),
}));
vi.mock('../../foundation/ui/PopupMenu', () => ({
  PopupMenu: ({ items }: { items: { key: string; label: string; onClick(): void }[] }) =>
    items.map(({ key, label, onClick }) => (
      <button key={key} type="button" onClick={onClick}>
        {label}
      </button>
    )),
}));

afterEach(cleanup);

const { input } = LayerSourceType;
const [MAIN, BACKUP] = [1, 2];

/** Opens the panel with a pair of which the audience sees the backup. */
async function openOnBackup() {
  const { service, send, toasts } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const sides = { primarySourceId: MAIN, backupSourceId: BACKUP, usingSourceId: MAIN } as const;
  const types = { primarySourceType: input, backupSourceType: input, usingSourceType: input } as const;
  const backup = [{ ...sides, ...types, id: 1, switchMode: 0, primaryFirst: 0 } as const];
  send(A, 'PUT system/ctrl/source-backup', { sourceBackup: { enable: 1, backup } });
  service.cause(A, 'signal', { interfaceId: MAIN, signal: 'none' });
  const readPair = () => getSourceBackup(A)?.backup[0];
  await expect.poll(() => readPair()?.usingSourceId).toBe(BACKUP);

  const screen = render(<SourceBackupPanel sn={A} />, { wrapper: PageLanguageProvider });
  return { service, readPair, screen, toasts };
}

test('the end of automatic switching is asked for while the audience sees the backup', async () => {
  const { service, readPair, screen } = await openOnBackup();
  fireEvent.click(screen.getByRole('button', { name: 'Auto switch' }));
  await screen.findByText(/On air now: Camera 2/);
  expect(service.state.devices[A]?.sourceBackup.backup).toMatchObject([{ switchMode: 0, usingSourceId: BACKUP }]);
  fireEvent.click(screen.getByRole('button', { name: 'OK' }));
  await expect.poll(readPair).toMatchObject({ switchMode: 1, usingSourceId: MAIN });
});

test('a pair gets another source only after a question while the audience sees its backup', async () => {
  const { service, readPair, screen } = await openOnBackup();
  const others = screen.getAllByRole('button', { name: /^Primary Source: (?!Camera 1)/ });
  fireEvent.click(others[0] ?? expect.unreachable());
  await screen.findByText(/On air now: Camera 2/);
  expect(service.state.devices[A]?.sourceBackup.backup).toMatchObject([{ primarySourceId: MAIN }]);
  fireEvent.click(screen.getByRole('button', { name: 'OK' }));
  await expect.poll(() => readPair()?.primarySourceId).not.toBe(MAIN);
});

test('a new pair whose answer is lost is not offered once more when the device has it', async () => {
  const { service, screen, toasts } = await openOnBackup();
  const choose = (name: RegExp) =>
    fireEvent.click(screen.getAllByRole('button', { name }).at(-1) ?? expect.unreachable());
  fireEvent.click(screen.getByRole('button', { name: /^Add/ }));
  choose(/^Primary Source: /);
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT system/ctrl/source-backup', times: 2 });
  choose(/^Backup Source: /);
  await expect.poll(() => toasts).toHaveLength(1);
  await expect.poll(() => getSourceBackup(A)?.backup.length).toBe(2);
  expect(document.querySelectorAll('[data-pair]')).toHaveLength(2);
});
