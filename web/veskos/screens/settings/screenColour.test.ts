/*
 * Puts the colour, HDR and copy protection settings of a screen to the test from the form down to
 * what the devices hold. A test starts the live layers first, since the screen and its shares are
 * read from the store. A choice then turns a shown value into a change, which the setting of the
 * section checks and sends. The outcome is compared on two sides: the rows that a form would show,
 * and the records of devices A and B.
 */
import { expect, test, vi } from 'vitest';
import { A, B, MAIN, startLiveLayers } from '../../../../tests/support/liveLayers';
import type { Size } from '../../../common/geometry/shapes';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import { askOperator } from '../../api/changes/askOperator';
import { putScreenThumbTiming } from '../../api/endpoints/screenOutput';
import { applyHdrAttribute } from '../../device/settings/hdrFields';
import { findInterface } from '../../device/timing/connectorLabel';
import { ColorDepth, ColorSpace, DynamicRangeMode, HdcpMode } from '../../foundation/enums/colour';
import { OnOff } from '../../foundation/enums/screen';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { rotateOutput } from '../blending/rotateOutputs';
import { getFirstConnector } from '../colour/outputFunctions';
import { listMemberShares } from '../model/memberShares';
import type { ScreenShare } from '../model/screenSetting';
import { changeOutputs, type OutputChange } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { outputHdcpSection } from './outputHdcp';
import { colorDepthSection, colorSpaceSection, dynamicRangeSection, hdrSection } from './screenColour';

// The operator agrees unless a test says otherwise, so that a change which must ask first goes
// through without a dialog.
vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

/**
 * The visible pixels alone come to 3840 × 2160 × 60, or about 498 million a second. In RGB that is
 * some 11.9 Gbit/s at 8 bits and 17.9 at 12, so the depth decides whether a connector has room.
 */
const ULTRA_HD = { width: 3840, height: 2160, frame: 60 };

/**
 * Reads the store anew at each call, so call it again after a change. Shares that were kept from
 * before still show the old values.
 */
function listShares(): ScreenShare[] {
  const state = useScreenStore.getState();
  const screen = state.allScreen.find(({ guid }) => guid === MAIN) ?? expect.unreachable();
  return listMemberShares(state, screen);
}

/**
 * Pairs the path of each row with its value, so one comparison covers both which rows are shown
 * and what they say.
 */
const listRows = <Value>(section: Section<ScreenShare, Value>) =>
  readFields(section, listShares()).map(({ field, value }) => [field.path, value]);

/**
 * The row counts in the fields of the section, including those that are not shown at present. A
 * missing field or a value that gives no change fails the test instead of passing as a refusal,
 * since false is what a withheld change resolves to.
 */
function choose<Value>(section: Section<ScreenShare, Value>, shown: unknown, row = 0): Promise<boolean> {
  const [field] = section.fields.slice(row);
  const change = field && changeField(field, shown);
  return section.setting.set(listShares(), change ?? expect.unreachable());
}

test('a colour that an output cannot carry is withheld and the connector named; the others reach both devices', async () => {
  const { device, toasts } = await startLiveLayers();
  const heldBy = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN);
  const screenId = heldBy(A)?.screenId ?? 0;
  await putScreenThumbTiming([{ screenId, thumbTiming: ULTRA_HD }], { sn: A, screenGuid: MAIN });
  // The colour check reads the screen from the store, so the new size must have arrived there
  // before a depth is chosen. Otherwise the 12 bits would be judged by the old size.
  await expect.poll(() => listShares()[1]?.thumbTiming.width).toBe(3840);

  // The check answers false before anything is sent, which is why the device and the row below
  // both still have 8 bits.
  expect(await choose(colorDepthSection, ColorDepth.bit12)).toBe(false);
  expect(toasts.join()).toContain('OUT 1-1');
  expect(heldBy(A)?.colorDepth.preset).toBe(ColorDepth.bit8);
  expect(listRows(colorDepthSection)).toEqual([['preset', ColorDepth.bit8]]);

  // HDR needs 10 bits, for which there is room once the colours are subsampled.
  expect(await choose(dynamicRangeSection, DynamicRangeMode.HDR10)).toBe(false);
  // At 10 bits RGB takes 30 bits a pixel, and 4:2:2 takes 20 on average. The same HDR choice is
  // therefore refused before this line and taken after it, and the order of the three must stay.
  expect(await choose(colorSpaceSection, ColorSpace.YCbCr422)).toBe(true);
  expect(await choose(dynamicRangeSection, DynamicRangeMode.HDR10)).toBe(true);
  for (const sn of [A, B]) {
    expect(heldBy(sn)).toMatchObject({ colorSpace: { preset: 2 }, dynamicRange: { preset: DynamicRangeMode.HDR10 } });
  }
});

test('an output that stands on its side is checked with the size that its connector sends', async () => {
  const { readSent } = await startLiveLayers();
  // Only the first output is turned. The others are passed on as they are, because the returned
  // list is the new set of outputs.
  const turn: OutputChange = ([first, ...others]) =>
    first ? [rotateOutput(first, { enable: OnOff.on, angle: 90 }), ...others] : [];
  expect(await changeOutputs(MAIN, turn, { cause: 'rotation' })).toBe(true);
  // Picking a depth is what sets off the bandwidth check whose requests are read next.
  await choose(colorDepthSection, ColorDepth.bit10);
  const sizes = readSent('POST vexhub/interface/thumbtiming-check').flatMap((body) =>
    (body as { thumbTiming: Size }[]).map(({ thumbTiming: { width, height } }) => `${width} × ${height}`),
  );
  // On the canvas the turned output is 1080 wide, yet the connector still sends 1920 × 1080. The
  // set ignores how many requests there were, but fails if one had the sides swapped or if none
  // was sent.
  expect([listShares()[0]?.mosaic.outputs[0]?.pos.width, new Set(sizes)]).toEqual([1080, new Set(['1920 × 1080'])]);
});

test('each dynamic range has fields of its own, and the gamma of SDR never lands in the HLG peak', async () => {
  const { device } = await startLiveLayers();
  const readHdr = () => device(B).screenList.find(({ guid }) => guid === MAIN)?.hdr;
  // Kept from before the first change, to compare with at the end.
  const hlgBefore = readHdr()?.hlg;
  expect(listRows(hdrSection)).toEqual([['sdr.gamma', 2.2]]);
  // The gamma is the last field of the section. It is the only row shown under SDR, but its index
  // among the shown rows would pick another field here.
  const gammaRow = hdrSection.fields.length - 1;
  expect(await choose(hdrSection, 2.6, gammaRow)).toBe(true);
  expect(readHdr()).toMatchObject({ sdr: { gamma: 2.6 }, hlg: hlgBefore });

  // The chosen range counts as the one in force at once, so the HDR rows follow it.
  await choose(dynamicRangeSection, DynamicRangeMode.HDR10);
  expect(listRows(hdrSection).map(([path]) => path)).toEqual(['hdr10.toneMapping', 'hdr10.maxcll.presetMaxcll']);
  // Tone mapping takes the first place among the fields. Once it is on, the row for the light
  // level gives way to the one for the peak.
  await choose(hdrSection, true);
  expect(listRows(hdrSection).map(([path]) => path)).toEqual(['hdr10.toneMapping', 'hdr10.peakLuminance']);
  // The device works out the light level by itself now, so a new one is not taken.
  const { hdr } = listShares()[0] ?? expect.unreachable();
  const raised = { ...hdr, hdr10: { ...hdr.hdr10, maxcll: { ...hdr.hdr10.maxcll, presetMaxcll: 4000 } } };
  // Only the light level differs between the two, 4000 against the held one, so getting the held
  // values back means that it was dropped.
  expect(applyHdrAttribute(raised, hdr)).toEqual(hdr);
  await choose(dynamicRangeSection, DynamicRangeMode.HLG);
  // Neither the gamma of 2.6 nor the HDR10 changes have touched the HLG peak.
  expect(listRows(hdrSection)).toEqual([['hlg.peakLuminance', hlgBefore?.peakLuminance]]);
});

test('a colour that the outputs do not share is marked', async () => {
  const { other } = await startLiveLayers();
  const space = () => readFields(colorSpaceSection, listShares())[0];
  expect(space()).toMatchObject({ value: ColorSpace.RGB444, mixed: false });

  const main = listShares()[0] ?? expect.unreachable();
  // Each output is followed by a copy on connector 103, so the share spans two connectors whose
  // colours can differ.
  const outputs = main.mosaic.outputs.flatMap((output) => [output, { ...output, interfaceId: 103 }]);
  const share = { ...main, mosaic: { ...main.mosaic, outputs } };
  other('PUT interface/color-space', {
    sn: A,
    body: [{ interfaceId: 103, colorSpace: { preset: ColorSpace.YCbCr444 } }],
  });
  // The share itself stays the same while this waits. The mark can only come from the state of the
  // connectors, which is looked up at each reading.
  await expect.poll(() => readFields(colorSpaceSection, [share])[0]?.mixed).toBe(true);
});

test('the first connector that is known stands for the screen, also when its first device has not been read', async () => {
  await startLiveLayers();
  const { mosaic } = useScreenStore.getState().allScreen.find(({ guid }) => guid === MAIN) ?? expect.unreachable();
  // No device goes by this serial number, so the outputs of A lead nowhere and the search has to
  // go on to B.
  const outputs = mosaic.outputs.map((output) => (output.sn === A ? { ...output, sn: 'unread' } : output));
  expect(getFirstConnector({ mosaic: { ...mosaic, outputs } })?.sn).toBe(B);
});

test('a screen without outputs shows its colours by name, and why they cannot be changed', async () => {
  await startLiveLayers();
  // Without a first output there is no colour state to ask for. The rows are then offered by
  // default, and their options have to come without a connector.
  const shares = listShares().map((share) => ({ ...share, mosaic: { ...share.mosaic, outputs: [] } }));
  for (const { obstacle, options, value } of [
    ...readFields(colorSpaceSection, shares),
    ...readFields(colorDepthSection, shares),
    ...readFields(dynamicRangeSection, shares),
  ]) {
    expect(obstacle).toBe('screen-empty-not-add-output');
    // The current value must be among the options, or the row would have no name to show for it.
    expect(options?.some((option) => option.value === value)).toBe(true);
  }
  expect(readFields(hdrSection, shares)[0]?.obstacle).toBe('screen-empty-not-add-output');
});

test('each of two screens gets its own copy protection while the first request is still under way', async () => {
  const { service, device } = await startLiveLayers();
  const { set } = outputHdcpSection.setting;
  const listOutputs = (...ids: number[]) =>
    ids.flatMap((id) => ({ ...(findInterface(A, id) as InterfaceRecord), sn: A }));
  const protect = (interfaceId: number, preset: HdcpMode) =>
    set(listOutputs(interfaceId), (hdcp) => ({ ...hdcp, enable: OnOff.on, preset }));
  const { HDCP_1_3, HDCP_1_4, HDCP_2_2 } = HdcpMode;
  // The three start without waiting for each other, and two of them are for connector 101. The
  // later one, 1.4, must win there, while 102 gets its own 2.2.
  expect(await Promise.all([protect(101, HDCP_1_3), protect(101, HDCP_1_4), protect(102, HDCP_2_2)])).toEqual([
    true,
    true,
    true,
  ]);
  const listHeld = () =>
    [101, 102].map((id) => device(A).interfaceList.find(({ interfaceId }) => interfaceId === id)?.hdcp.preset);
  expect(listHeld()).toEqual([HDCP_1_4, HDCP_2_2]);

  // One screen that refuses does not keep the other from it, and is not told before that has answered too.
  const endpoint = 'PUT screen/hdcp';
  service.faults.add({ kind: 'refusal', code: 8210, endpoint, times: 1 });
  service.faults.add({ kind: 'delay', delayMs: 300, endpoint, times: 1 });
  // The refusal is used up by one request, so 101 keeps 1.4 and 102 moves to 1.3. The result is
  // false as soon as one of them failed.
  expect(await set(listOutputs(101, 102), (hdcp) => ({ ...hdcp, preset: HDCP_1_3 }))).toBe(false);
  expect(listHeld()).toEqual([HDCP_1_4, HDCP_1_3]);
});

test('a screen that the audience sees gets other colours only after a question', async () => {
  const { device, readSent } = await startLiveLayers();
  const heldBy = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN);
  // Clearing drops the calls of earlier tests, which the exact count below would include. The no
  // holds for one question, after which the operator agrees again.
  vi.mocked(askOperator).mockClear().mockResolvedValueOnce(false);
  expect(await choose(colorSpaceSection, ColorSpace.YCbCr422)).toBe(false);
  expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ names: ['Main'] }));
  // The question comes before the request, so a no leaves nothing to take back.
  expect(readSent('PUT screen/color-space')).toEqual([]);
  expect(listRows(colorSpaceSection)).toEqual([['preset', ColorSpace.RGB444]]);
  expect(await choose(colorSpaceSection, ColorSpace.YCbCr422)).toBe(true);
  expect(heldBy(B)?.colorSpace.preset).toBe(ColorSpace.YCbCr422);
});
