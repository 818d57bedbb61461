/*
 * Follows correction coefficients through the model: they are set for a screen area or a list of
 * cabinets, moved by file, exported and reset. Exports answer with a path, and the content is then
 * read from the model's files and parsed as JSON. Operations that hold the device need the clock
 * advanced before their result is checked.
 */
import { expect, test } from 'vitest';
import { startModel, upload } from '../../../tests/support/modelBench';
import { CorrectionCoefficientType, DisplayModeKind } from '../../../web/veskos/foundation/enums/cabinets';
import { CABINET_WORK_MS } from './workOnCabinets';

const sn = 'SIM25116A';
const screenId = `${sn}-1`;

test('average coefficients travel by file to another cabinet, are exported and are reset', () => {
  const { send, advance, files, device } = startModel();
  const area = { x: 0, y: 0, w: 192, h: 180 };
  const values = [0.9, 1, 0.8];
  send('PUT vexhub/cabinet/correction/avgcoefficient', { body: { screenId, ...area, values } });
  const { bytes } = send('GET cabinet/correction/avgcoefficient', { sn, query: { cabinetId: 1001, ...area } }).data;
  const importFile = (content: Uint8Array) =>
    send('POST vexhub/cabinet/correction/avgcoefficient', {
      sn,
      form: upload('a', new Uint8Array(content), { params: '{"cabinetId":1002}' }),
    });
  // A file that lacks its first byte must be refused; the whole file is imported right after it.
  expect(importFile(bytes.slice(1)).code).not.toBe(0);
  importFile(bytes);

  const { path } = send('POST vexhub/correction/cabinet/coefficient/export', {
    body: { idList: [1002, 1003], objType: 0 },
  }).data;
  // 1002 has the imported values and 1003 has none, so the import reached just the cabinet named
  // in its params.
  expect(JSON.parse(new TextDecoder().decode(files.read(path)))).toMatchObject([{ average: values }, { average: [] }]);

  const coefficientType = CorrectionCoefficientType.allType;
  send('PUT vexhub/correction/coefficient-op', { body: { screenId, cabinetIds: [1002], coefficientType, opType: 1 } });
  advance(CABINET_WORK_MS);
  // The reset empties 1002 and leaves 1001, where the values came from, as it was.
  expect(device(sn).coefficients).toMatchObject({ 1001: { average: values }, 1002: { average: [], types: [] } });
});

test('low-gray coefficients mark their cabinets, which must be on the screen', () => {
  const { send, advance } = startModel();
  const coefficientType = CorrectionCoefficientType.LowGrayCoefficient;
  const correct = (...cabinetIds: number[]) =>
    send('POST vexhub/correction/cabinet/coefficient', { body: { screenId, cabinetIds, coefficientType } });
  // 2001 is not on this screen, which refuses the whole request, including the valid 1001.
  expect(correct(1001, 2001).message).toBe('no cabinet or module 2001');
  correct(1002);
  advance(CABINET_WORK_MS);
  const marked = send('GET cabinet/info-v2', { sn }).data.filter((one) => one.cabinetCorrectionParam.lowGrayFlag);
  // With 1002 alone in the list, this also proves that the refused request left no mark on 1001.
  expect(marked).toMatchObject([{ cabinetID: 1002 }]);
});

test('the export of a screen holds all its cabinets with their seams', () => {
  const { send, files } = startModel();
  send('PUT vexhub/correction/seam', { body: { screenId, seams: [{ cabinetId: 1001, side: 2, value: 0.95 }] } });
  // This endpoint takes its parameters as JSON text inside one query field.
  const query = { param: JSON.stringify({ screenId }) };
  const { path } = send('GET vexhub/correction/screen/coefficient', { query }).data;
  const entries = JSON.parse(new TextDecoder().decode(files.read(path)));
  expect(entries).toHaveLength(60);
  // The seam comes back keyed by its side: side 2 with value 0.95 is read as seams[2].
  expect(entries[0]).toMatchObject({ cabinetID: 1001, seams: { 2: 0.95 } });
});

test('the cursor is hidden while a screen shows a plain colour', () => {
  const { send } = startModel();
  const isHiddenIn = (mode: DisplayModeKind) => {
    send('PUT vexhub/correction/display-mode', { sn, body: { mode, screenIds: [1] } });
    return send('GET cabinet/correction/is-hidden-cursor', { sn }).data.isHidden;
  };
  // The plain colour comes first, so the second value shows that the cursor returns and was not
  // just visible from the start.
  expect([DisplayModeKind.color, DisplayModeKind.normal].map(isHiddenIn)).toEqual([1, 0]);
});
