/*
 * Checks which descriptions are accepted as a project file: empty values left out by the writer
 * are filled in, but a file without devices or serial numbers is rejected as a whole.
 */
import { expect, test } from 'vitest';
import { ProjectFileContent } from '../../foundation/enums/projectFiles';
import { readOpenedFile } from './projectFiles';

const DEVICE = { sn: 'A', deviceName: 'Main', ip: '10.0.0.1', version: 'V1', port: 80, modelId: 5141, fileType: [2] };
/**
 * Code 0 is the only one accepted, so the result depends on the description alone.
 */
const open = (jsonInfo: unknown) => readOpenedFile({ code: 0, data: { filePath: '/show.vprj', jsonInfo } });

test('a file opens whose device has no cards, no screens and the node 0, which its writer has left out', () => {
  const info = { name: 'Show', devices: [{ ...DEVICE, subcards: null }] };
  expect(open(info)?.info.devices).toEqual([
    { ...DEVICE, fileType: [ProjectFileContent.deviceParam], nodeId: 0, subcards: [], screens: [] },
  ]);
});

// In the second-last kinds of case one bad device is enough, even beside a good one.
test.for([
  ['no description', null],
  ['no device', { name: 'Show', devices: [] }],
  ['a device without a serial number', { name: 'Show', devices: [DEVICE, { ...DEVICE, sn: undefined }] }],
  ['a device with an empty serial number', { name: 'Show', devices: [{ ...DEVICE, sn: '' }] }],
  ['something else than devices', { name: 'Show', devices: 7 }],
] as const)('a file with %s is no project', ([, info]) => {
  expect(open(info)).toBeUndefined();
});
