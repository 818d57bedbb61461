import { expect, test } from 'vitest';
import { addReport, closeReport, useBoxMaintain } from './boxMaintainPresenter';

test('a failure stays in the report until it has been read, also when another operation succeeds', () => {
  const readReport = () => useBoxMaintain.getState().report;
  addReport({ successNum: 1, failNum: 2, reasons: ['Stage: refused'] });
  addReport({ successNum: 4, failNum: 0, reasons: [] });
  expect(readReport()).toEqual({ successNum: 5, failNum: 2, reasons: ['Stage: refused'] });
  closeReport();
  addReport({ successNum: 1, failNum: 0, reasons: [] });
  expect(readReport()).toEqual({ successNum: 1, failNum: 0, reasons: [] });
});
