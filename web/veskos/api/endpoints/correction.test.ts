/*
 * Tests the correction requests in two ways. The screen switch goes through a connected page,
 * while the export is checked first as a built request and then as a call to the desktop shell,
 * which a stub replaces.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { CorrectionExportScope } from '../../foundation/enums/cabinets';
import { getCorrectionScreenSwitch, putCorrectionScreenSwitch } from './correction';
import { buildCorrectionExportRequest, sendCorrectionExport } from './correctionExport';

const screenGuid = 'SIM25116A-1';
const choice = { screenGuid, area: { x: 0, y: 0, width: 8, height: 8 }, selectedIds: [4] };

test('the switch of a screen is read back', async () => {
  await connectPage();
  await putCorrectionScreenSwitch({ enable: 1, switchMode: 1, screenId: screenGuid });
  // `screenId` is absent from the expected data: it selects the screen and is not part of the
  // answer.
  expect((await getCorrectionScreenSwitch({ screenId: screenGuid })).data).toEqual({ enable: 1, switchMode: 1 });
});

// The full scope sends the screen and area and ignores `selectedIds`; the other two send the ids
// and drop the area. `objType` tells cabinets (0) from modules (1).
test.for([
  [CorrectionExportScope.Full, 'screen/coefficient', { screenId: screenGuid, area: choice.area }],
  [CorrectionExportScope.CoefficientCabinet, 'cabinet/coefficient/export', { idList: [4], objType: 0 }],
  [CorrectionExportScope.modules, 'cabinet/coefficient/export', { idList: [4], objType: 1 }],
] as const)('the export of scope %s goes to %s', ([scope, path, params]) => {
  const exportUrl = `/vesko/v1/vexhub/correction/${path}`;
  expect(buildCorrectionExportRequest({ ...choice, scope })).toEqual({ exportUrl, params });
});

test('an export fails without a shell and when the shell rejects it, and otherwise has its answer', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const request = buildCorrectionExportRequest({ ...choice, scope: CorrectionExportScope.Full });
  // No bridge is stubbed yet, so this has to run before `stubGlobal`.
  expect((await sendCorrectionExport(request, 'E:\\wall')).code).toBe(103);

  // The rejection is used up by the first call, so the order of the next two expectations matters.
  const exportCorrectionRequest = vi
    .fn()
    .mockRejectedValueOnce(new Error('not available'))
    .mockResolvedValue({ code: 0 });
  vi.stubGlobal('desktopBridge', { exportCorrectionRequest });
  expect((await sendCorrectionExport(request, 'E:\\wall')).code).toBe(103);
  expect((await sendCorrectionExport(request, 'E:\\wall')).code).toBe(0);
  // The chosen path travels inside `params`, beside the fields of the request.
  expect(exportCorrectionRequest).toHaveBeenLastCalledWith({
    ...request,
    params: { ...request.params, path: 'E:\\wall' },
  });
});
