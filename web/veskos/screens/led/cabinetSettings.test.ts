import { expect, test } from 'vitest';
import { emitReport, startLiveReports } from '../../../../tests/support/liveReports';
import { readFields } from '../../../kit/form/readFields';
import { deviceManager } from '../../device/core/DeviceManager';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { CabinetDisplayMode as Mode } from '../../foundation/enums/cabinets';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { EN_MESSAGES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from '../../foundation/messages/dictionaries';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { OnDevice } from '../../foundation/types/deviceKey';
import {
  cabinetDisplaySection,
  cabinetNoCableSection,
  cabinetTestPatternSection,
  setCabinetDisplayMode,
  subScreenBrightnessSetting,
} from './cabinetSettings';

const BOX = 'SIM25116A';
const TWIN = 'SIM25116B';

const readCabinets = (sn: string) =>
  deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.cabinetList) as CabinetRecord[];

test('the end of a blackout leaves frozen cabinets frozen, and a cancelled one gives each its own state back', async () => {
  const { device } = await startLiveReports();
  const read = () => readCabinets(BOX).slice(0, 3);
  const modes = () =>
    device(BOX)
      .cabinetList.slice(0, 3)
      .map(({ cabinetDisplayParam }) => cabinetDisplayParam.displayMode);
  await setCabinetDisplayMode(read().slice(0, 1), BOX, Mode.Frozen);
  await setCabinetDisplayMode(read().slice(1, 2), BOX, Mode.Black);
  expect(modes()).toEqual([Mode.Frozen, Mode.Black, Mode.Normal]);

  const things = () => read().map((cabinet) => ({ ...cabinet, sn: BOX }));
  const { setting } = cabinetDisplaySection;
  const gesture = setting.begin(things());
  gesture.move(() => ({ isBlack: OnOff.on, isFrozen: OnOff.off }));
  await expect.poll(modes).toEqual([Mode.Black, Mode.Black, Mode.Black]);
  gesture.cancel();
  const shown = () => read().map(({ cabinetDisplayParam }) => cabinetDisplayParam.displayMode);
  await expect.poll(() => [modes(), shown()]).toEqual(Array(2).fill([Mode.Frozen, Mode.Black, Mode.Normal]));

  expect(await setting.set(things(), (value) => ({ ...value, isBlack: OnOff.off }))).toBe(true);
  expect(modes()).toEqual([Mode.Frozen, Mode.Normal, Mode.Normal]);
});

test('a frozen cabinet that refuses the end of a blackout does not keep the others black', async () => {
  const { device, service } = await startLiveReports();
  const things = () =>
    readCabinets(BOX)
      .slice(0, 2)
      .map((cabinet) => ({ ...cabinet, sn: BOX }));
  await setCabinetDisplayMode(things().slice(0, 1), BOX, Mode.Frozen);
  await setCabinetDisplayMode(things().slice(1), BOX, Mode.Black);
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'POST vexhub/cabinet/display-mode', times: 1 });
  const { setting } = cabinetDisplaySection;
  expect(await setting.set(things(), (value) => ({ ...value, isBlack: OnOff.off }))).toBe(false);
  const [frozen, black] = device(BOX).cabinetList.map(({ cabinetDisplayParam }) => cabinetDisplayParam.displayMode);
  expect([frozen, black]).toEqual([Mode.Frozen, Mode.Normal]);
});

test('what cabinets show is changed on those that are there while another device of the wall is away', async () => {
  const { device, service } = await startLiveReports();
  const { cabinetList } = structuredClone(device(BOX));
  service.happen(({ getDevice }) => void Object.assign(getDevice(TWIN), { cabinetList }));
  deviceManager.updateDeviceStoreByKey(TWIN, DeviceStoreKey.cabinetList, cabinetList);
  const description = deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.xml);
  if (description) deviceManager.updateDeviceStoreByKey(TWIN, DeviceStoreKey.xml, description);
  const readOne = (sn: string): OnDevice<CabinetRecord>[] =>
    readCabinets(sn)
      .slice(0, 1)
      .map((cabinet) => ({ ...cabinet, sn }));
  const things = () => [BOX, TWIN].flatMap(readOne);
  const show = (isBlack: OnOff, testPattern: number) =>
    Promise.all([
      cabinetDisplaySection.setting.set(things(), (value) => ({ ...value, isBlack })),
      cabinetTestPatternSection.setting.set(things(), () => ({ testPattern })),
    ]);
  expect(await show(OnOff.on, 1)).toEqual([true, true]);
  service.cause(TWIN, 'condition', { online: 0 });
  await expect.poll(() => readDeviceBaseInfo(TWIN)?.online).toBe(DeviceOnlineState.offline);

  const readObstacles = () => [
    ...readFields(cabinetDisplaySection, things()).map(({ obstacle }) => obstacle),
    ...readFields(cabinetTestPatternSection, things()).map(({ obstacle }) => obstacle),
  ];
  expect(readObstacles()).toEqual([undefined, undefined, undefined]);
  expect(await show(OnOff.off, 0)).toEqual([true, true]);
  const readHeld = (sn: string) => device(sn).cabinetList[0]?.cabinetDisplayParam;
  expect([BOX, TWIN].map(readHeld)).toMatchObject([
    { displayMode: Mode.Normal, testPattern: 0 },
    { displayMode: Mode.Black, testPattern: 1 },
  ]);
  expect(readObstacles()).toEqual([undefined, undefined, undefined]);
});

test('a slider is not pulled back by the echo of an earlier step, and follows other consoles', async () => {
  await startLiveReports();
  const read = () => readCabinets(BOX).slice(0, 3);
  const shown = () => read().map(({ cabinetDisplayParam }) => cabinetDisplayParam.brightness.ratio);
  const toBrightness = (ratio: number) => ({ ratio, ratioScale: 1000, nit: ratio });
  const tell = (ratio: number, source?: string) => {
    const cabinetIDs = read().map(({ cabinetID }) => cabinetID);
    // Devices repeat the whole request.
    const brightness = { ...toBrightness(ratio), nitType: 0 };
    emitReport(BOX, DeviceReportTag.cabinetBrightnessTag, { cabinetIDs, brightness }, source);
  };

  const gesture = subScreenBrightnessSetting('wall', 1).begin(read().map((cabinet) => ({ ...cabinet, sn: BOX })));
  for (const ratio of [600, 500, 400]) gesture.move(() => ({ brightness: toBrightness(ratio) }));
  tell(600, SOURCE_ID);
  expect(shown()).toEqual([400, 400, 400]);
  tell(700);
  expect(shown()).toEqual([700, 700, 700]);
  await gesture.end();
});

test.for([
  ['English', EN_MESSAGES],
  ['simplified Chinese', ZH_CN_MESSAGES],
  ['traditional Chinese', ZH_TW_MESSAGES],
] as const)('in %s every choice for a lost cable has a name of its own', ([, texts]) => {
  const [field] = cabinetNoCableSection.fields;
  const options = field?.kind === 'select' ? field.options?.({} as never) : undefined;
  const names = (options ?? []).map(({ labelId }) => texts[labelId ?? '']);
  expect(new Set(names.filter(Boolean)).size).toBe(3);
});
