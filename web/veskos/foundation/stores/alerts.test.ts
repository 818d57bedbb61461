/*
 * Runs the alert actions against the real page-wide store and reads the resulting list back. Each
 * test raises its alerts through `setAlertList`, mostly by way of `addFanAlarms`, then updates,
 * hides or removes them by id or by key. The tests about projects first install a device manager,
 * because the open project is read when an alert is added or changed.
 */
import { beforeEach, expect, test } from 'vitest';
import { GlobalInstances } from '../instances/globalInstances';
import { AlertMatchMode, AlertMessageKey, useAlertStore } from './alerts';
import { DeviceManagerBase } from './deviceStores';

const { fanAlarmAlert, sdiMatrixSetting } = AlertMessageKey;
const { setAlertList, updataAlertList, removeAlertList, spliceAlertList } = useAlertStore.getState();

const saying = (message: string) => ({ message, type: 'warning' }) as const;
const listed = () => useAlertStore.getState().alertList;
const ids = () => listed().map(({ id }) => id);
const addFanAlarms = (...added: string[]) =>
  added.map((id) => setAlertList({ id, msgKey: fanAlarmAlert, data: saying(id) }));

// `setState` merges, so only the list is emptied and the actions taken from the store above stay
// valid.
beforeEach(() => useAlertStore.setState({ alertList: [] }));

test('alerts are listed newest first, once each, with the project that was open', () => {
  const manager = Object.assign(new DeviceManagerBase(), { currentProjectIdentify: 'show' });
  GlobalInstances.getInstance().setDeviceManager(manager);
  // The second "a" finds the stored alert, which is returned as it is and keeps its place behind
  // "b".
  const [first, , again] = addFanAlarms('a', 'b', 'a');
  expect(ids()).toEqual(['b', 'a']);
  expect(again).toBe(first);
  expect(first).toMatchObject({ isShow: true, projectId: 'show' });
});

test('an alert that is raised again in another project belongs to that one', () => {
  const manager = Object.assign(new DeviceManagerBase(), { currentProjectIdentify: 'show' });
  GlobalInstances.getInstance().setDeviceManager(manager);
  addFanAlarms('a');
  manager.currentProjectIdentify = 'next show';
  updataAlertList({ id: 'a', data: saying('again') });
  expect(listed()).toMatchObject([{ id: 'a', isShow: true, projectId: 'next show' }]);
});

test('a request without content adds nothing; one without identity always adds and never removes', () => {
  expect([setAlertList({ id: 'a' }), updataAlertList({ id: 'a' })]).toEqual([undefined, undefined]);
  // With neither id nor key, no stored alert matches. Each request therefore gets a fresh UUID,
  // which serves as both its id and its key.
  setAlertList({ data: saying('same') });
  updataAlertList({ data: saying('same') });
  removeAlertList({});
  spliceAlertList({ masKeyType: AlertMatchMode.contain });
  expect(listed().map(({ id, msgKey, isShow }) => isShow && id === msgKey)).toEqual([true, true]);
  expect(new Set(ids()).size).toBe(2);
});

test('an update by key leaves the alert its place and its id', () => {
  addFanAlarms('a');
  setAlertList({ id: 'b', data: saying('other') });
  // The request is spread over the stored alert, so its undefined id would erase "a" if the
  // identity were not spread after it.
  updataAlertList({ id: undefined, msgKey: fanAlarmAlert, data: saying('worse') });
  expect(listed()).toMatchObject([{ id: 'b' }, { id: 'a', data: saying('worse') }]);
});

test.for([
  [fanAlarmAlert, 'new', false],
  [sdiMatrixSetting, 'old', false],
  [sdiMatrixSetting, 'new', true],
] as const)('a hidden alert after an update: %s, %s text', ([msgKey, message, isShow]) => {
  setAlertList({ msgKey, data: saying('old') });
  removeAlertList({ msgKey });
  expect(setAlertList({ msgKey, data: saying(message) })?.isShow).toBe(false);
  // The `isShow` of the request is overruled: only a changed SDI matrix message brings a hidden
  // alert back.
  updataAlertList({ msgKey, data: saying(message), isShow: true });
  expect(listed()).toMatchObject([{ isShow, data: { message } }]);
});

// The list is c, b, a. An id outweighs the key even with `contain`, so the first row takes only
// "b"; without a mode, the newest match "c" goes.
test.for([
  [{ id: 'b', msgKey: fanAlarmAlert, masKeyType: AlertMatchMode.contain }, ['c', 'a']],
  [{ msgKey: fanAlarmAlert }, ['b', 'a']],
  [{ msgKey: fanAlarmAlert, masKeyType: AlertMatchMode.contain }, []],
] as const)('taking out %j', ([request, left]) => {
  addFanAlarms('a', 'b', 'c');
  spliceAlertList(request);
  expect(ids()).toEqual(left);
});
