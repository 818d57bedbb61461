import { expect, test } from 'vitest';
import { emitReport, startLiveReports } from '../../../../tests/support/liveReports';
import { deviceManager } from '../../device/core/DeviceManager';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { CabinetDisplayMode as Mode } from '../../foundation/enums/cabinets';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { MESSAGE_TABLES } from '../../foundation/messages/dictionaries';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import {
  cabinetDisplaySection,
  cabinetNoCableSection,
  setCabinetDisplayMode,
  subScreenBrightnessSetting,
} from './cabinetSettings';

const BOX = 'SIM25116A';

test('the end of a blackout leaves frozen cabinets frozen, and a cancelled one gives each its own state back', async () => {
  const { device } = await startLiveReports();
  const read = () =>
    (deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList) as CabinetRecord[]).slice(0, 3);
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

test('a slider is not pulled back by the echo of an earlier step, and follows other consoles', async () => {
  await startLiveReports();
  const read = () =>
    (deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList) as CabinetRecord[]).slice(0, 3);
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

test.for(['en-US', 'zh-CN', 'zh-TW'])('in %s every choice for a lost cable has a name of its own', (locale) => {
  const [field] = cabinetNoCableSection.fields;
  const options = field?.kind === 'select' ? field.options?.({} as never) : undefined;
  const names = (options ?? []).map(({ labelId }) => MESSAGE_TABLES.get(locale)?.[labelId ?? '']);
  expect(new Set(names.filter(Boolean)).size).toBe(3);
});
