/*
 * Tests how a reading of coefficients treats files of several contents, and what happens when all
 * is forgotten midway, with the endpoint mocked. The known coefficients live in the module and
 * outlast a test, so they are forgotten before each reading; a cabinet already known would not be
 * asked for.
 */
import { expect, test, vi } from 'vitest';
import { getCabinetCorrectionFile } from '../../../api/endpoints/correction';
import type { CorrectionTarget } from './correctionTargets';
import { coefficientsOf, forgetCoefficients, readCoefficients } from './readCoefficients';

vi.mock('../../../api/endpoints/correction');

const cabinet = { sn: 'A', key: 'A_1', cabinetID: 1, width: 64, height: 32 } as CorrectionTarget['cabinet'];

test.for([
  ['{}', undefined],
  ['{"average":[0.5],"seams":null}', undefined],
  ['\u0000\u0001', 'unreadable coefficients'],
  ['{"average":"0.5"}', 'unreadable coefficients'],
] as const)('no step starts from a file that cannot be read: %j', async ([text, message]) => {
  forgetCoefficients();
  vi.mocked(getCabinetCorrectionFile).mockResolvedValue({ code: 0, message: '', data: new Blob([text]) });
  expect((await readCoefficients([cabinet]))?.message).toBe(message);
});

test('a step never starts from coefficients that a file has replaced while they were read', async () => {
  const replies: ((average: number) => void)[] = [];
  vi.mocked(getCabinetCorrectionFile).mockImplementation(
    () =>
      new Promise((resolve) => {
        replies.push((average) =>
          resolve({ code: 0, message: '', data: new Blob([JSON.stringify({ average: [average] })]) }),
        );
      }),
  );
  forgetCoefficients();
  const reading = readCoefficients([cabinet]);
  // The open request still holds the old map, so its 1 is dropped and the cabinet is read once
  // more.
  forgetCoefficients();
  replies[0]?.(1);
  // The second request goes out only after the first file is parsed, so its resolver has to be
  // awaited.
  await expect.poll(() => replies).toHaveLength(2);
  replies[1]?.(0.5);
  expect([await reading, coefficientsOf(cabinet).average]).toEqual([undefined, [0.5]]);
});
