import '../../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { CorrectionCoefficientType } from '../../../foundation/enums/cabinets';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../../foundation/ui/PageLanguage';
import { hasUnsaved, useCorrection } from './correctionActions';
import type { CorrectionTarget } from './correctionTargets';
import { FixAdjustFiles } from './FixAdjustFiles';

test('a refused import is told, and one that may have been done all the same has to be saved', async () => {
  const { toasts } = await startLiveConsole();
  const CTLFixAdjustImport = vi.fn(async (): Promise<object> => {
    await new Promise((resolve) => setTimeout(resolve, 200));
    return { code: 101, importData: {}, data: { code: 101 } };
  });
  const selectFiles = async () => ({ code: 0, data: { fileList: ['E:/cabinet.json'] } });
  Object.assign(window, { desktopBridge: { selectFiles, CTLFixAdjustImport } });
  onTestFinished(() => {
    cleanup();
    Reflect.deleteProperty(window, 'desktopBridge');
  });
  const cabinet = { sn: A, cabinetID: 1, width: 1, height: 1 } as CorrectionTarget['cabinet'];
  await showPageLanguage(LocaleId.enUS);
  const { container } = render(<FixAdjustFiles guid="wall" cabinets={[cabinet]} obstacle={undefined} />, {
    wrapper: PageLanguageProvider,
  });
  const importFile = () => container.querySelector<HTMLElement>('[data-command="import"]')?.click();

  importFile();
  // One file is carried at a time.
  await expect.poll(() => container.querySelectorAll('button:disabled')).toHaveLength(2);
  await expect.poll(() => toasts).toHaveLength(1);
  const isUnsaved = () => hasUnsaved(useCorrection.getState(), 'wall', CorrectionCoefficientType.LightCoefficient);
  expect(isUnsaved()).toBe(false);

  await expect.poll(() => container.querySelectorAll('button:disabled')).toHaveLength(0);
  // The disk with the file was pulled out.
  const error = { message: "ENOENT: no such file or directory, stat 'E:/cabinet.json'" };
  CTLFixAdjustImport.mockResolvedValue({ code: 103, importData: {}, error });
  importFile();
  await expect.poll(() => toasts).toHaveLength(2);
  expect(isUnsaved()).toBe(false);

  // What got no answer may be on the wall, and has to be saved there.
  await expect.poll(() => container.querySelectorAll('button:disabled')).toHaveLength(0);
  CTLFixAdjustImport.mockResolvedValue({ code: 103, importData: {} });
  importFile();
  await expect.poll(() => toasts.at(-1)).toContain('may have been done');
  expect(isUnsaved()).toBe(true);
});
