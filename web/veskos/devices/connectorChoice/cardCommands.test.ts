/*
 * Sends clock and connector changes through the card commands and checks what the devices hold in
 * the end. Each test starts a live console and finds a card in the page's stores before it calls
 * the command, while `other` sends requests as a second console would. Where that second change
 * must stay unseen, its report is held back and the store is then marked as having missed it.
 * Results are read from `device`, since a store may lag behind.
 */
import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { noteMissedReports } from '../../device/reread/missedReports';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { applyConnectorChoice, changePtp } from './cardCommands';
import type { InterfaceSelectorItem } from './connectorGroups';

const [BOX, SWITCHER] = ['SIM25116A', 'SIM30006A'];

test('a clock that follows the network keeps the settings that the operator cannot change', async () => {
  const { device } = await startLiveConsole();
  const find = () => readDeviceSubcardList(BOX).find(({ ptpInfo }) => ptpInfo) ?? expect.unreachable();
  const { slotId, ptpInfo: [clock] = [] } = find();
  if (!clock) return expect.unreachable();
  // The change below does not name this setting, so its value is checked beforehand. Only then
  // does the last line prove that the request carried it along.
  expect(clock.syncMessageInterval).toBe(-3);
  expect(await changePtp(BOX, slotId, { syncEnable: OnOff.on, region: 5 })).toBeUndefined();
  const held = device(BOX).subcardList.find((card) => card.slotId === slotId && card.ptpInfo);
  expect(held?.ptpInfo?.[0]).toMatchObject({ syncEnable: OnOff.on, region: 5, syncMessageInterval: -3 });
});

test.for(['before it, while reports were lost', 'before it is sent again'])(
  'a choice of connectors leaves what another console has chosen %s',
  async (moment) => {
    const { device, loseAnswer, other, service } = await startLiveConsole();
    const { main, none } = ConnectorBackupRole;
    const [{ slotId } = expect.unreachable()] = readDeviceInterfaceList(SWITCHER);
    const { modelId, ...card } =
      readDeviceSubcardList(SWITCHER).find((one) => one.slotId === slotId) ?? expect.unreachable();
    const readModes = (list: readonly InterfaceRecord[]) =>
      list.flatMap(({ auxiliaryInfo, ...one }) => (one.slotId === slotId ? auxiliaryInfo.connectorInfo.workMode : []));
    const shown = () => readModes(readDeviceInterfaceList(SWITCHER));
    const [first, second = 0] = readDeviceInterfaceList(SWITCHER).map(({ interfaceId }) => interfaceId);
    expect(shown()).toEqual([main, main]);
    const switchSecondOff = () =>
      other('PUT node/subcard/mode', {
        sn: SWITCHER,
        body: { list: [{ slotId, modelId, mode: 0, connectors: [{ interfaceId: second, workMode: none }] }] },
      });

    if (moment === 'before it is sent again')
      loseAnswer('PUT node/subcard/mode', async () => {
        switchSecondOff();
        // The first connector is off because the device took the request whose answer is lost, the
        // second because of the other console. Waiting for both makes sure that the choice is next
        // built from a store that knows of the second change.
        await expect.poll(shown).toEqual([none, none]);
      });
    else {
      // The store misses this change and still has both connectors on when the command first
      // compares the choice with it.
      service.faults.takeReportDelaysMs = () => [];
      switchSecondOff();
      service.faults.takeReportDelaysMs = () => [0];
      noteMissedReports(SWITCHER, [DeviceStoreKey.interfaceList]);
    }
    // Only the first connector is an edit, from on to off. The second stands as the page showed
    // it, so it has to follow the device.
    const items = [first, second].map((interfaceId) => ({
      interfaceId,
      workMode: main,
      isInterlace: false,
      isChecked: interfaceId === second,
    }));
    // With a `selectNum` of 0 the choice is merged connector by connector. Sent whole, it would
    // switch the second one on again and leave [none, main].
    expect(
      await applyConnectorChoice(SWITCHER, { ...card, modelId }, [
        { selectNum: 0, selectorList: items as InterfaceSelectorItem[] },
      ]),
    ).toBe(true);
    expect(readModes(device(SWITCHER).interfaceList)).toEqual([none, none]);
  },
);

test('a choice of two connectors out of four goes as it was made, though another console has chosen others unseen', async () => {
  const { device, other, service, toasts } = await startLiveConsole();
  const { main, none } = ConnectorBackupRole;
  const card = readDeviceSubcardList(BOX).find(({ slotId }) => slotId === 100) ?? expect.unreachable();
  const { slotId, modelId } = card;
  const readModes = (list: readonly InterfaceRecord[]) =>
    list.filter((one) => one.slotId === slotId).map(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.workMode);
  const ids = readDeviceInterfaceList(BOX)
    .filter((one) => one.slotId === slotId)
    .map(({ interfaceId }) => interfaceId)
    .slice(0, 4);
  const chooseElsewhere = (...chosen: number[]) => {
    const connectors = ids.map((interfaceId, at) => ({ interfaceId, workMode: chosen.includes(at) ? main : none }));
    other('PUT node/subcard/mode', { sn: BOX, body: { list: [{ slotId, modelId, mode: 0, connectors }] } });
  };
  chooseElsewhere(0, 1);
  await expect.poll(() => readModes(readDeviceInterfaceList(BOX)).slice(0, 4)).toEqual([main, main, none, none]);

  service.faults.takeReportDelaysMs = () => [];
  chooseElsewhere(1, 2);
  service.faults.takeReportDelaysMs = () => [0];
  noteMissedReports(BOX, [DeviceStoreKey.interfaceList]);
  const selectorList = ids.map((interfaceId, at) => ({
    interfaceId,
    workMode: at < 2 ? main : none,
    isInterlace: false,
    isChecked: at === 0 || at === 3,
  })) as InterfaceSelectorItem[];
  // Against the stale store, where 0 and 1 work, the edits are 1 and 3. Merged into the 1 and 2
  // that the device has by now, they would give 2 and 3: the right number, but the wrong pair.
  // With a `selectNum` of 2 the list therefore goes whole.
  const isTaken = await applyConnectorChoice(BOX, card, [{ selectNum: 2, selectorList }]);
  expect([isTaken, toasts]).toEqual([true, []]);
  expect(readModes(device(BOX).interfaceList).slice(0, 4)).toEqual([main, none, none, main]);
});
