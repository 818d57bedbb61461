/*
 * Changes the colour and HDR settings of inputs through the sections that a form is built from,
 * then checks what the device holds and which fields and options are still offered. `choose`
 * writes through a section and `readFields` tells what the section offers for a record. Records
 * are read anew for each step, because an earlier choice decides what the next one may be. Changes
 * made through `other` come from outside this client and arrive as reports, so the tests poll for
 * them.
 */
import { expect, test, vi } from 'vitest';
import { untilLoaded } from '../../../../tests/support/livePage';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import { openProject } from '../../device/project/projectActions';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { ColorGamut, ColorSpace, DynamicRangeMode } from '../../foundation/enums/colour';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { connectorHdrSection, hdrOverridesSection, inputColourSections, resetHdrOverrides } from './inputColour';

vi.mock('../../foundation/logging/logger');

const [SHOW, ROOM] = ['SIM30006A', 'SIM30006M'];
const [HDMI, SDI] = [3, 2];
/**
 * These names depend on the order of inputColourSections: colour space, depth, colour range,
 * dynamic range, gamut. Depth and colour range are skipped here.
 */
const [space, , , range, gamut] = inputColourSections;

const read = (sn: string, interfaceId: number): DeviceInterface => ({
  ...(findInterface(sn, interfaceId) ?? expect.unreachable()),
  sn,
});

/**
 * Sets one field as a form would, and resolves to false when the change is refused. A path that
 * the section lacks, or a value from which no change can be made, fails the test at once.
 */
function choose(
  section: Section<DeviceInterface, never> | undefined,
  record: DeviceInterface,
  path: string,
  value: unknown,
) {
  const field = section?.fields.find((one) => one.path === path) ?? expect.unreachable();
  return section?.setting.set([record], changeField(field, value) ?? expect.unreachable());
}

test('an input takes only the colours that go together, and says why it refuses one', async () => {
  const { service, other, toasts } = await startLiveReports();
  const held = () => service.state.devices[SHOW]?.interfaceList.find(({ interfaceId }) => interfaceId === HDMI);
  const listGamuts = () => readFields(gamut as never, [read(SHOW, HDMI)])[0]?.options;
  expect(listGamuts()?.some(({ obstacle }) => obstacle)).toBe(false);
  await choose(range as never, read(SHOW, HDMI), 'preset', DynamicRangeMode.HDR10);
  expect(held()?.colorDynamicRange.preset).toBe(DynamicRangeMode.HDR10);
  // HDR10 rules out Rec709 alone. The option stays in the list with an obstacle, so that the
  // operator can be told why.
  expect(listGamuts()?.filter(({ obstacle }) => obstacle)).toMatchObject([{ value: ColorGamut.Rec709 }]);
  expect(readFields(connectorHdrSection, [read(SHOW, HDMI)]).map(({ unique }) => unique)).toEqual(
    expect.arrayContaining(['hdr10.toneMapping', 'hdr10.envLuminance']),
  );

  // The fault strikes once, so only the next gamut request is refused by the device itself.
  service.faults.add({
    kind: 'refusal',
    code: ReplyCode.COLOR_SPACE_SETTING,
    endpoint: 'PUT interface/color-gamut',
    times: 1,
  });
  expect(await choose(gamut as never, read(SHOW, HDMI), 'preset', ColorGamut.DCIP3)).toBe(false);
  expect(toasts.at(-1)).toContain('Unable to select DCI-P3');
  // After the refusal the record must agree with the device again and not keep the gamut that was
  // tried.
  expect(read(SHOW, HDMI).colorGamut).toEqual(held()?.colorGamut);

  // Eight pixels of a line share their colours.
  other('PUT interface/preset-thumb-timing', {
    sn: SHOW,
    body: [{ interfaceId: HDMI, presetThumbTiming: { width: 1366, height: 768, frame: 60 } }],
  });
  await expect.poll(() => read(SHOW, HDMI).actualThumbTiming.width).toBe(1366);
  // 1366 divided by 8 leaves 6, so this width cannot carry YCbCr 4:2:0. The new width must have
  // been reported first, or the check would use the old one.
  expect(await choose(space as never, read(SHOW, HDMI), 'preset', ColorSpace.YCbCr420)).toBe(false);
  expect(toasts.at(-1)).toContain('multiple of 8');
});

test('an input can take its source for HDR, and only some connectors replace its light level', async () => {
  const { service } = await startLiveReports();
  const sent: unknown[] = [];
  for (const id of [HDMI, SDI]) {
    await choose(hdrOverridesSection as never, read(SHOW, id), 'dynamicRange', DynamicRangeMode.HDR10);
    sent.push(readFields(hdrOverridesSection, [read(SHOW, id)]).map(({ unique }) => unique));
  }
  // The HDMI input gets the slider for the light level directly. The SDI input first gets the
  // switch, and its slider stays hidden until that switch is on.
  expect(sent).toEqual([
    ['dynamicRange', 'pqMode', 'maxCll'],
    ['dynamicRange', 'pqMode', 'maxCllOverWrite'],
  ]);
  const held = service.state.devices[SHOW]?.interfaceList.find(({ interfaceId }) => interfaceId === SDI);
  expect(held?.hdrOverrides).toMatchObject({ dynamicRange: DynamicRangeMode.HDR10, maxCll: 1000 });

  // The gamma belongs to `hdr`, which is set apart from `hdrOverrides`, so the reset below must
  // leave it at 2.6.
  await choose(connectorHdrSection as never, read(SHOW, SDI), 'sdr.gamma', 2.6);
  await resetHdrOverrides(read(SHOW, SDI));
  const now = service.state.devices[SHOW]?.interfaceList.find(({ interfaceId }) => interfaceId === SDI);
  expect(now?.hdrOverrides?.dynamicRange).toBe(DynamicRangeMode.fromInput);
  expect(now?.hdr.sdr.gamma).toBe(2.6);
});

test('a layer mode without HDR takes the dynamic range away, and a locked input is not changed', async () => {
  const { service, other } = await startLiveReports();
  await openProject('PRJ3');
  await untilLoaded();
  const inputs = service.state.devices[ROOM]?.interfaceList ?? [];
  const player = inputs.find(({ general }) => general.name === 'HDR player')?.interfaceId ?? 0;
  const isOffered = () => readFields(range as never, [read(ROOM, player)]).length > 0;
  expect(isOffered()).toBe(true);
  other('PUT node/layer-mode', { sn: ROOM, body: { layerMode: 1 } });
  await expect.poll(isOffered).toBe(false);
  const locked = inputs.find(({ disabledAttribute }) => disabledAttribute)?.interfaceId ?? 0;
  // A locked input still shows its field, but with an obstacle, unlike the dynamic range above,
  // which disappears.
  expect(readFields(space as never, [read(ROOM, locked)])[0]?.obstacle).toBe('interface-locked');
});
