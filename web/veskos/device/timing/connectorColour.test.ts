import { expect, test, vi } from 'vitest';
import { startLivePage, untilLoaded } from '../../../../tests/support/livePage';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { toast } from '../../../kit/toast/toast';
import { ColorDepth, ColorGamut, ColorSpace } from '../../foundation/enums/colour';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { openProject } from '../project/projectActions';
import { connectorColourSection } from './connectorColour';

vi.mock('../../foundation/logging/logger');

const ROOM = 'SIM30006M';
/** The ids of two interfaces on a card whose connectors have colours of their own. */
const OWN_COLOURS = [117, 118];

const spaceSection = connectorColourSection('colorSpace', 'output');
const depthSection = connectorColourSection('colorDepth', 'output');

const listConnectors = () =>
  readDeviceInterfaceList(ROOM)
    .filter(({ interfaceId }) => OWN_COLOURS.includes(interfaceId))
    .map((record) => ({ ...record, sn: ROOM }));

function choose({ fields, setting }: ReturnType<typeof connectorColourSection>, preset: number): Promise<boolean> {
  const [field] = fields;
  const change = field && changeField(field, preset);
  return setting.set(listConnectors(), change ?? expect.unreachable());
}

test('a refusal names the gamut that was refused, also when another one has been asked for since', async () => {
  const { service } = await startLivePage();
  await openProject('PRJ3');
  await untilLoaded();
  await expect.poll(() => listConnectors().length).toBe(2);
  const error = vi.spyOn(toast, 'error');
  service.faults.add({
    kind: 'refusal',
    endpoint: 'PUT interface/color-gamut',
    code: ReplyCode.COLOR_SPACE_SETTING,
    times: 1,
  });
  const [first = expect.unreachable(), second = expect.unreachable()] = listConnectors();
  const gamut = connectorColourSection('colorGamut', 'output');
  const [field = expect.unreachable()] = gamut.fields;
  const set = (record: typeof first, value: ColorGamut) =>
    gamut.setting.set([record], changeField(field, value) ?? expect.unreachable());
  await Promise.all([set(first, ColorGamut.Rec2020), set(second, ColorGamut.DCIP3)]);
  expect(error.mock.calls.join()).toContain('2020');
});

test('connectors get colours of their own, and a refusal concerns only the one that refused', async () => {
  const { service } = await startLivePage();
  await openProject('PRJ3');
  await untilLoaded();
  await expect.poll(() => listConnectors().length).toBe(2);
  const readHeld = () =>
    OWN_COLOURS.map((id) => {
      const held = service.state.devices[ROOM]?.interfaceList.find(({ interfaceId }) => interfaceId === id);
      return [held?.colorSpace.preset, held?.colorDepth.preset];
    });

  const [space] = readFields(spaceSection, listConnectors());
  expect(space).toMatchObject({ value: ColorSpace.RGB444, mixed: false, obstacle: undefined });
  expect(await choose(spaceSection, ColorSpace.YCbCr444)).toBe(true);
  expect(readHeld()).toEqual(OWN_COLOURS.map(() => [ColorSpace.YCbCr444, ColorDepth.bit8]));

  service.faults.add({ kind: 'refusal', endpoint: 'PUT interface/color-depth', code: 4711, times: 1 });
  expect(await choose(depthSection, ColorDepth.bit10)).toBe(false);
  expect(new Set(readHeld().map(([, depth]) => depth))).toEqual(new Set([ColorDepth.bit8, ColorDepth.bit10]));
});
