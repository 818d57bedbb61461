/*
 * Runs EDID import, mosaic groups and input names against a simulated device, checking what the
 * device holds together with the toasts that the operator sees. `held` looks into the device
 * itself, while `read` takes the record that the interface has at that moment. The two can differ
 * for a while after a change, so tests poll or wait for reports before a step that depends on the
 * new record. The question about replacing a picture is mocked to get a yes, unless a test queues
 * a single no.
 */
import { expect, test, vi } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { getInterfaceEdidFile } from '../../api/endpoints/interfaceFiles';
import { diskRequestAtom } from '../../api/files/chooseFiles';
import { findInterface } from '../../device/timing/connectorLabel';
import { ConfigManage } from '../../foundation/config/configManage';
import { mayReplacePicture } from '../sources/inputsOnAir';
import { importEdidFromFiles, importEdidWithDialog } from './edidFiles';
import { applyMosaic, createMosaicSection, inputDisplayName, MacMosaicPosition, toMosaicChoice } from './macMosaic';

vi.mock('../../foundation/logging/logger');
vi.mock('../sources/inputsOnAir', () => ({ mayReplacePicture: vi.fn(async () => true) }));

const SHOW = 'SIM30006A';
/**
 * In the messages expected below, interface 1 appears as IN 1-1 and interface 3 as IN 2-1.
 */
const [HDMI, SDI, OTHER_HDMI, THIRD_HDMI] = [1, 2, 3, 7];

/**
 * Looks the interface up anew on each call, so that it shows reports that have come in since. An
 * unknown id fails the test right here.
 */
const read = (interfaceId: number) => ({ ...(findInterface(SHOW, interfaceId) ?? expect.unreachable()), sn: SHOW });

test('a file that is dropped is checked like any other, and only the first of several counts', async () => {
  const { device, toasts } = await startLiveReports();
  const held = () => device(SHOW).interfaceList.find(({ interfaceId }) => interfaceId === HDMI)?.presetThumbTiming;
  const before = held();
  // The first file is one byte over the limit: 1,048,577 against 1,048,576. The empty one passes
  // the size check and fails later, with another message.
  for (const [bytes, reason] of [
    [new Uint8Array(1024 * 1024 + 1), 'cannot exceed 1 MB'],
    [new Uint8Array(0), 'Failed to import'],
  ] as const) {
    await importEdidFromFiles(read(HDMI), [new File([bytes], 'bad.bin')]);
    expect(toasts.at(-1)).toContain(reason);
    expect(held()).toEqual(before);
  }
  // The EDID that the device hands out for interface 5 serves as a valid file, so no binary
  // fixture is needed.
  const reply = await getInterfaceEdidFile({ interfaceId: 5, respondsType: 0 }, { sn: SHOW });
  const file = new File([reply.data as Blob], 'server.bin');
  // An input that went on air while the file was chosen is asked about, and keeps its picture.
  vi.mocked(mayReplacePicture).mockResolvedValueOnce(false);
  await importEdidFromFiles(read(HDMI), [file]);
  expect(held()).toEqual(before);
  // The second file is empty and would be refused alone, so the success shows that it was left
  // out.
  await importEdidFromFiles(read(HDMI), [file, new File([], 'second.bin')]);
  expect(toasts.at(-1)).toBe('Imported successfully.');
  expect(held()).toMatchObject({ width: 3840, height: 2160 });
});

test('an EDID that the shell got no answer for counts as taken once the input shows it, and else as in doubt', async () => {
  const { service, toasts, untilReported } = await startLiveReports();
  vi.spyOn(ConfigManage, 'getExpandCfg').mockReturnValue({ isBigConsole: true } as never);
  let isTaken = true;
  let reason = 'no answer';
  const edidImportByPath = vi.fn(async () => {
    // The device changes before the bridge throws, as when a command arrives but its answer is
    // lost.
    if (isTaken)
      service.happen(({ getDevice }) => {
        const input = getDevice(SHOW).interfaceList.find(({ interfaceId }) => interfaceId === HDMI);
        if (input) input.presetThumbTiming = { ...input.presetThumbTiming, width: 1234 };
      });
    throw new Error(reason);
  });
  vi.stubGlobal('window', { desktopBridge: { edidImportByPath } });
  await importEdidWithDialog(read(HDMI));
  // The dialog only leaves a request in the atom. Its `use` does the import with the chosen paths,
  // and gives undefined on success or the text of the failure.
  const use = diskRequestAtom.get()?.use ?? expect.unreachable();
  expect(await use(['E:/camera.bin'])).toBeUndefined();
  expect(toasts.at(-1)).toBe('Imported successfully.');

  isTaken = false;
  // The first import must be fully reported before the second begins, or a late report could pass
  // for a sign that the second was taken.
  await untilReported(SHOW);
  await importEdidWithDialog(read(HDMI));
  expect(await diskRequestAtom.get()?.use(['E:/camera.bin'])).toContain('may have been done');
  // A file that could not be found leaves no doubt about the device, so this counts as a plain
  // failure.
  reason = "ENOENT: no such file or directory, stat 'E:/camera.bin'";
  expect(await diskRequestAtom.get()?.use(['E:/camera.bin'])).toContain('Failed to import');
});

test('two inputs of one kind join into a picture; a third one, and one of another kind, are told why not', async () => {
  const { device, toasts } = await startLiveReports();
  const held = (id: number) =>
    device(SHOW).interfaceList.find(({ interfaceId }) => interfaceId === id)?.interfaceMacMosaic;
  const { left, right, none } = MacMosaicPosition;

  expect(await applyMosaic(read(HDMI), { position: left, mosaicGroup: 3 })).toBe(true);
  await expect.poll(() => toMosaicChoice(read(HDMI).interfaceMacMosaic)).toEqual({ position: left, mosaicGroup: 3 });
  vi.mocked(mayReplacePicture).mockClear();
  expect(await applyMosaic(read(SDI), { position: right, mosaicGroup: 3 })).toBe(false);
  // Inputs of different kinds are refused before anyone is asked about the picture on air.
  expect(mayReplacePicture).not.toHaveBeenCalled();
  expect(toasts.at(-1)).toContain('same as the input source IN 1-1');
  expect(await applyMosaic(read(OTHER_HDMI), { position: right, mosaicGroup: 3 })).toBe(true);
  // The right half starts at x 1920, where a left half of 1920 pixels ends.
  expect(held(OTHER_HDMI)).toMatchObject({ enable: 1, index: 1, position: { x: 1920, width: 1920 } });
  await expect.poll(() => read(OTHER_HDMI).interfaceMacMosaic?.mosaicGroup).toBe(3);

  const [, group] = createMosaicSection(read(THIRD_HDMI), undefined).fields;
  const before = { position: left, mosaicGroup: 5 };
  const draft = { value: before, ranges: {}, isApplying: false, flawedPaths: [] };
  // Choosing a full group in the form gives back the draft's former value, here group 5, and
  // explains why in a toast.
  expect(group?.complete?.({ position: left, mosaicGroup: 3 }, draft)).toEqual(before);
  expect(toasts.at(-1)).toContain('Mosaic group 3 is being used by input sources IN 1-1 and IN 2-1');
  // Applying it directly is refused as well, so the rule does not depend on the form.
  expect(await applyMosaic(read(THIRD_HDMI), { position: left, mosaicGroup: 3 })).toBe(false);
  expect(await applyMosaic(read(HDMI), { position: none, mosaicGroup: 0 })).toBe(true);
  expect(held(HDMI)).toMatchObject({ enable: 0, mosaicGroup: 0 });
});

test('inputs that the audience sees join, and part again, only after a question about all of them', async () => {
  await startLiveReports();
  const { left, right, none } = MacMosaicPosition;
  const group = () => toMosaicChoice(read(HDMI).interfaceMacMosaic).mosaicGroup;
  vi.mocked(mayReplacePicture).mockClear().mockResolvedValueOnce(false);
  expect(await applyMosaic(read(HDMI), { position: left, mosaicGroup: 3 })).toBe(false);
  expect(group()).toBe(0);

  expect(await applyMosaic(read(OTHER_HDMI), { position: right, mosaicGroup: 3 })).toBe(true);
  await expect.poll(() => read(OTHER_HDMI).interfaceMacMosaic?.mosaicGroup).toBe(3);
  expect(await applyMosaic(read(HDMI), { position: left, mosaicGroup: 3 })).toBe(true);
  await expect.poll(group).toBe(3);
  await applyMosaic(read(HDMI), { position: none, mosaicGroup: 0 });
  const asked = vi.mocked(mayReplacePicture).mock.calls.map(([, inputs]) => inputs.map((one) => one.interfaceId));
  // The first question got the no, and the second was about an input still alone in its group.
  // Joining and leaving each change the picture of both inputs, so those questions name both.
  expect(asked).toEqual([[HDMI], [OTHER_HDMI], [HDMI, OTHER_HDMI], [HDMI, OTHER_HDMI]]);
});

test.for([
  [30983, 'IN 3-1'],
  [30976, 'IN 3-8'],
] as const)('an input on card %i without a printed name is called %s', ([modelId, name]) => {
  // Slots count from 0, so slot 2 is printed as 3. Connector 7 becomes 8 on card 30976, but 1 on
  // card 30983.
  const interfaceIdObj = { slotId: 2, connectorId: 7 };
  expect(inputDisplayName('UNKNOWN', { interfaceId: 1, interfaceIdObj, modelId })).toBe(name);
});
