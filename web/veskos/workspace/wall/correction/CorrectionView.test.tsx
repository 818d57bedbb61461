import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, within } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import type { LiveOptions } from '../../../../../tests/support/liveConsole';
import { startLiveReports } from '../../../../../tests/support/liveReports';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { deviceManager } from '../../../device/core/DeviceManager';
import { rereadSection } from '../../../device/reread/rereadSection';
import { CorrectionCoefficientType } from '../../../foundation/enums/cabinets';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { OnOff, ScreenType } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { formatMessage } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import type { WallDiagram } from '../diagram/WallDiagram';
import { takeOffCabinets } from '../edit/wallEdits';
import { CorrectionView } from './CorrectionView';
import { getTouched, noteUnsaved, useCorrection } from './correctionActions';
import { listTargets } from './correctionTargets';

type Diagram = Parameters<typeof WallDiagram>[0];
const drawn = vi.hoisted((): { now?: unknown } => ({}));
vi.mock('../diagram/WallDiagram', () => ({
  WallDiagram(props: unknown) {
    drawn.now = props;
    return null;
  },
}));

const BOX = 'SIM25116A';
const GUID = `${BOX}-1`;

afterEach(cleanup);

async function openView(options?: LiveOptions) {
  await setPageLanguage(LocaleId.enUS);
  const page = await startLiveReports(options);
  useCorrection.setState(useCorrection.getInitialState(), true);
  const { container } = render(<CorrectionView guid={GUID} control={null} />, { wrapper: PageLanguageProvider });
  const diagram = () => drawn.now as Diagram;
  await expect.poll(() => diagram().scene.cabinets.length).toBeGreaterThan(2);
  const press = (command: string) =>
    fireEvent.click(container.querySelector(`[data-command=${command}]:not([disabled])`) ?? expect.unreachable());
  const readSeam = (id: number) => page.device(BOX).coefficients[id]?.seams[0];
  return {
    ...page,
    container,
    diagram,
    press,
    /** Picks the upper edge of a cabinet. */
    pick(id: number) {
      const cabinet = diagram().scene.find(`${BOX}_${id}`) ?? expect.unreachable();
      const { x, y, width } = cabinet;
      act(() => diagram().onPick?.({ cabinet, point: { x: x + width / 2, y }, isAdding: false } as never));
    },
    async brighten(id: number, value: number) {
      press('wall-correction-brighter');
      await expect.poll(() => readSeam(id)).toBe(value);
    },
  };
}

test('a cabinet that was without power is corrected from the value with which it comes back', async () => {
  const { pick, brighten, service } = await openView();
  pick(1001);
  await brighten(1001, 1.01);
  const list = deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList) ?? [];
  const setList = (next: typeof list) =>
    act(() => void deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList, next));
  setList([]);
  service.happen(({ getDevice }) => void delete getDevice(BOX).coefficients[1001]);
  setList(list);
  await brighten(1001, 1.01);
});

test('a locked wall can be looked at and saved, but not changed', async () => {
  const { pick, brighten, container } = await openView();
  pick(1001);
  await brighten(1001, 1.01);
  act(() => changeScreenShares(BOX, (share) => ({ ...share, lock: OnOff.on })));
  const isBarred = (command: string) => container.querySelector(`[data-command=${command}]`)?.matches('[disabled]');
  await expect
    .poll(() => ['wall-correction-brighter', 'common-action-reset', 'device-saving-params'].map(isBarred))
    .toEqual([true, true, false]);
});

test.each([
  ['brightness', 'import'],
  ['wall-correction-coefficients', 'upload'],
] as const)('a file for "%s" that is chosen once the wall is locked stays out of it', async (tab, command) => {
  const { pick, press, container, toasts, readSent } = await openView();
  async function selectFiles() {
    act(() => changeScreenShares(BOX, (share) => ({ ...share, lock: OnOff.on })));
    return { code: 0, data: { fileList: ['/a.json'] } };
  }
  const CTLFixAdjustImport = vi.fn(async () => ({ code: 0 }));
  const uploadCorrectionCoefficient = async () => ({ code: 0, data: { filePaths: ['/a.json'], fileSizes: [9] } });
  Object.assign(window, { desktopBridge: { selectFiles, CTLFixAdjustImport, uploadCorrectionCoefficient } });
  onTestFinished(() => void Reflect.deleteProperty(window, 'desktopBridge'));
  fireEvent.click(within(container).getByText(formatMessage({ id: tab })));
  pick(1001);
  press(command);
  await expect.poll(() => toasts).toEqual([formatMessage({ id: 'wall-locked' })]);
  expect([CTLFixAdjustImport.mock.calls, readSent('POST vexhub/correction/cabinet/coefficient')]).toEqual([[], []]);
});

test('a wall is not kept locked by a device that has gone', async () => {
  const other = 'SIM25116B';
  const { pick, container, service } = await openView({
    prepare: (simulator) =>
      simulator.service.happen(({ getDevice }) => {
        const joined = getDevice(other);
        joined.baseInfo.projectInfo = { ...getDevice(BOX).baseInfo.projectInfo };
        for (const screen of joined.screenList) if (screen.type === ScreenType.LED) screen.guid = GUID;
      }),
  });
  const lock = (isOn: OnOff, ...snList: string[]) =>
    act(() => {
      for (const sn of snList) changeScreenShares(sn, (share) => ({ ...share, lock: isOn }));
    });
  const isBarred = () => container.querySelector('[data-command=wall-correction-brighter]')?.matches('[disabled]');
  pick(1001);
  lock(OnOff.on, BOX, other);
  await expect.poll(isBarred).toBe(true);
  service.cause(other, 'condition', { online: 0 });
  lock(OnOff.off, BOX);
  await expect.poll(isBarred).toBe(false);
});

test('a cabinet that was taken off the wall does not keep the others from being saved', async () => {
  const { pick, brighten, press, diagram } = await openView();
  for (const id of [1001, 1002]) {
    pick(id);
    await brighten(id, 1.01);
  }
  const readTouched = () => getTouched(useCorrection.getState(), GUID).seams.map(({ cabinetID }) => cabinetID);
  await expect.poll(readTouched).toEqual([1001, 1002]);
  await act(async () => void (await takeOffCabinets(GUID, new Map([[BOX, [1001]]]))));
  press('device-saving-params');
  await expect.poll(readTouched).toEqual([]);

  // What was still to be saved before a reload comes back later than the wall.
  const [there] = listTargets('cabinet', diagram().scene.cabinets.slice(0, 1));
  const { cabinet } = there ?? expect.unreachable();
  const gone = { ...cabinet, cabinetID: 1001, key: `${BOX}_1001` };
  act(() => noteUnsaved(GUID, CorrectionCoefficientType.seamsCoefficient, [gone, cabinet]));
  expect(readTouched()).toEqual([cabinet.cabinetID]);
});

test('a cabinet that was taken off the wall does not keep the seams of others from being applied', async () => {
  const { pick, press, container, service, device } = await openView();
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT vexhub/correction/seam', times: 2 });
  const readUnsent = () => useCorrection.getState().pendingSeams.map(({ cabinetId }) => cabinetId);
  for (const [at, id] of [1001, 1002].entries()) {
    pick(id);
    press('wall-correction-brighter');
    await expect.poll(readUnsent).toHaveLength(at + 1);
  }
  await act(async () => void (await takeOffCabinets(GUID, new Map([[BOX, [1001]]]))));
  await expect.poll(readUnsent).toEqual([1002]);
  fireEvent.click(container.querySelector('.unsent button') ?? expect.unreachable());
  await expect.poll(() => device(BOX).coefficients[1002]?.seams[0]).toBe(1.01);
});

test('a cabinet without power does not keep the others from being adjusted', async () => {
  const { diagram, press, service, device } = await openView();
  service.happen(({ getDevice }) => void getDevice(BOX).cabinetList.shift());
  await act(async () => void (await rereadSection(BOX, DeviceStoreKey.cabinetList)));
  const cabinets = diagram().scene.cabinets.slice(0, 2);
  act(() => diagram().onBand?.(cabinets, false));
  press('wall-correction-brighter');
  await expect.poll(() => device(BOX).coefficients[1002]?.seams[0]).toBe(1.01);
});

test('a file for a cabinet that another console takes off the wall does not go to all the others', async () => {
  const { container, pick, diagram } = await openView();
  fireEvent.click(within(container).getByText(formatMessage({ id: 'wall-correction-coefficients' })));
  const isBarred = () => container.querySelector('[data-command=upload]')?.matches('[disabled]');
  pick(1001);
  expect(isBarred()).toBe(false);
  await act(async () => void (await takeOffCabinets(GUID, new Map([[BOX, [1001]]]))));
  await expect.poll(isBarred).toBe(true);
  act(() => diagram().onPick?.({ point: { x: 0, y: 0 }, isAdding: false }));
  expect(isBarred()).toBe(false);
});

test('what was picked is picked no longer once a backup has replaced the cabinets', async () => {
  const { pick, diagram } = await openView();
  pick(1001);
  expect(diagram().marks).toHaveLength(1);
  act(() =>
    useDeviceListStore.setState(({ deviceList }) => ({
      deviceList: deviceList.map((one) => ({ ...one, status: DeviceBusinessState.isApplyRestore })),
    })),
  );
  expect(diagram().marks).toHaveLength(0);
});

test('a correction that is switched without an answer is shown as the wall has it', async () => {
  const { container, service, toasts } = await openView();
  fireEvent.click(within(container).getByText(formatMessage({ id: 'wall-correction-coefficients' })));
  const find = () => container.querySelector('[data-switch=correction]:not([disabled])');
  await expect.poll(find).toBeTruthy();
  const wasOn = find()?.getAttribute('aria-checked') === 'true';
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT vexhub/correction/screen/switch', times: 2 });
  fireEvent.click(find() ?? expect.unreachable());
  await expect.poll(() => toasts).toEqual([formatMessage({ id: 'change-in-doubt' })]);
  await expect.poll(() => find()?.getAttribute('aria-checked')).toBe(String(!wasOn));
});
