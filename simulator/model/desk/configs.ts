/*
 * Keeps the key configurations of the desk and the habits that belong to them. A habit points to
 * its configuration by `configId`, and key positions point to a habit, so adding and deleting have
 * to treat them together. Configurations, habits and the entries of a layout draw their ids from
 * the one counter `desk.lastId`. Names and limits are checked among the configurations of the same
 * console model. The functions change the desk they are given.
 */
import { CONFIG_LIMIT_MESSAGE, MAX_CUSTOM_CONFIG_COUNT } from '../../../web/veskos/api/contract/desk/keyConfigs';
import { ConfigUseState, type ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import type { CustomConfig, Habit } from '../../../web/veskos/foundation/types/deskConfig';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { DeskLayout } from './defaultLayouts';
import type { Desk } from './sections';

/** The folder where `machine.files` puts the key pictures. */
const RESOURCE_FOLDER = 'files';

export const getConfig = ({ configs }: Desk, configID: number): CustomConfig =>
  configs.find((config) => config.configID === configID) ?? refuse(`no configuration ${configID}`);

export const listConfigs = ({ configs }: Desk, model: ConsoleDeviceModel) =>
  configs.filter(({ deviceModel }) => deviceModel === model);

export const getHabit = ({ habits }: Desk, habitId: number): Habit =>
  habits.find(({ id }) => id === habitId) ?? refuse(`no habit ${habitId}`);

export const listHabits = ({ habits }: Desk, configID: number) =>
  habits.filter(({ configId }) => configId === configID);

/** Puts one entry in use and all others out of use. */
export function putInUse<Entry extends { state?: ConfigUseState }>(chosen: Entry, rivals: Entry[]): void {
  // Entries are compared by identity, so `chosen` must be an object out of `rivals`. A copy of it
  // would leave all of them out of use.
  for (const rival of rivals) rival.state = rival === chosen ? ConfigUseState.used : ConfigUseState.unuse;
}

/** Adds a configuration, with both kinds of habits, since no request makes one. A model's first is its default. */
export function addConfig(desk: Desk, deviceModel: ConsoleDeviceModel, name: string, layout: DeskLayout): CustomConfig {
  // This list is a copy from before the new entry, so the limit, the default and the free name are
  // judged by the older configurations alone.
  const others = listConfigs(desk, deviceModel);
  if (others.length >= MAX_CUSTOM_CONFIG_COUNT) refuse(CONFIG_LIMIT_MESSAGE);

  // The id is taken first because both habits refer to it. With `lastId` at 7, the configuration
  // gets 8, the habits 9 and 10, and the first area 11.
  const configID = ++desk.lastId;
  const isDefault = others.length === 0;
  desk.habits.push(
    { id: ++desk.lastId, name: 'Default', configId: configID, state: ConfigUseState.used, defaultHabit: true },
    { id: ++desk.lastId, name: 'Custom 1', configId: configID, state: ConfigUseState.unuse, defaultHabit: false },
  );
  // The ids of the areas are removed, so that `completeLayout` gives new ones and a layout copied
  // from another configuration does not share them.
  const config: CustomConfig = {
    configID,
    configName: findFreeName(name, others),
    isDefault,
    deviceModel,
    state: isDefault ? ConfigUseState.used : ConfigUseState.unuse,
    resourceDir: RESOURCE_FOLDER,
    ...completeLayout(desk, { ...layout, areaList: layout.areaList.map(({ id: _copied, ...area }) => area) }),
  };
  desk.configs.push(config);
  return config;
}

/** Gives an id to what has none yet, and leaves out all that is not layout. */
export function completeLayout(desk: Desk, layout: DeskLayout): Required<DeskLayout> {
  const { areaList, keyFuncList = [], customFuncs = [], customBinds = [], musicMIDIInfos = [] } = layout;
  // Entries are copied, not changed. An id that is there stays, even 0, so saving a layout again
  // keeps the ids of its areas.
  const identify = <Entry extends { id?: number }>(entry: Entry) => ({ ...entry, id: entry.id ?? ++desk.lastId });
  return {
    areaList: areaList.map(identify),
    keyFuncList,
    customFuncs,
    customBinds,
    musicMIDIInfos: musicMIDIInfos.map(identify),
  };
}

export function renameConfig(desk: Desk, config: CustomConfig, name: string): void {
  // Its own old name does not count as taken, so a configuration can be saved under the name it
  // has.
  const others = listConfigs(desk, config.deviceModel).filter(({ configID }) => configID !== config.configID);
  const takenNames = others.map(({ configName }) => configName);
  config.configName = requireFreeName(name, takenNames);
}

export function deleteConfig(desk: Desk, configID: number): void {
  // Both refusals come before any change, so a refused request leaves the desk as it was.
  const { isDefault, state } = getConfig(desk, configID);
  if (isDefault) refuse('the default configuration cannot be deleted');
  if (state === ConfigUseState.used) refuse('the configuration is in use');

  // The ids are collected while the habits still exist, since the key positions can only be found
  // through them. Otherwise positions would remain that point to no habit.
  const habitIds = listHabits(desk, configID).map(({ id }) => id);
  desk.configs = desk.configs.filter((config) => config.configID !== configID);
  desk.habits = desk.habits.filter(({ id }) => !habitIds.includes(id));
  desk.keyPositions = desk.keyPositions.filter(({ habitId }) => !habitIds.includes(habitId));
}

/** Finds a name that is free. A name gets a number when it is taken, or ends with a blank to ask for one. */
function findFreeName(wanted: string, others: CustomConfig[]): string {
  // "Show" stays as it is while it is free. "Show " always gets a number, and becomes "Show 2" if
  // "Show 1" is taken.
  const stem = wanted.trimEnd();
  const isFree = (name: string) => !others.some(({ configName }) => configName === name);
  if (stem === wanted && isFree(wanted)) return wanted;
  let number = 1;
  while (!isFree(`${stem} ${number}`)) number++;
  return `${stem} ${number}`;
}
