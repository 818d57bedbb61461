/*
 * Gathers what a desk needs for one project: its active configuration, its function keys and a
 * habit with the stored key positions. The requests run one after another, because the
 * configuration's id asks for the habits and the habit's id for the positions. The first refusal
 * ends the chain, so a caller gets a whole setup or a Failure.
 */
import { type Failure, failedReply, isSuccess } from '../api/client/serviceReply';
import { OWN_DESK } from '../api/contract/desk/addressees';
import { fetchHabitList, fetchHabitPositions, getVideoStationKeyActiveCustom } from '../api/endpoints/stationRequests';
import { ConfigManage } from '../foundation/config/runtimeConfig';
import { FuncKeyState } from '../foundation/enums/businessSnapshot';
import { ConsoleKeyCode } from '../foundation/enums/desk';
import { ConfigUseState, ConsoleDeviceModel } from '../foundation/enums/deskConfig';
import type { PanelFuncRecord } from '../foundation/types/businessSnapshot';
import type { CustomConfig } from '../foundation/types/deskConfig';
import type { ActiveHabitConfig } from '../worker/modelTypes';

export interface DeskSetup {
  config: CustomConfig;
  funcList: PanelFuncRecord[];
  habit: ActiveHabitConfig;
}

/** The desk's keys, and on which of them the objects of this project lie. */
export async function loadDeskSetup(projectId: string): Promise<DeskSetup | Failure> {
  // The cast checks nothing. A runtime that is absent or no member of the enum falls back to pc.
  const runtime = ConfigManage.getCfg()?.runtime as keyof typeof ConsoleDeviceModel;
  const deviceModel = ConsoleDeviceModel[runtime] ?? ConsoleDeviceModel.pc;
  const active = await getVideoStationKeyActiveCustom({ deviceModel }, OWN_DESK);
  if (!isSuccess(active)) return active;
  const config = active.data;

  const habits = await fetchHabitList({ configId: config.configID }, OWN_DESK);
  if (!isSuccess(habits)) return habits;
  const { usingHabits = [] } = habits.data;
  // A habit in use wins wherever it stands in the list: of [default, used] the second is taken.
  const habit =
    usingHabits.find(({ state }) => state === ConfigUseState.used) ?? usingHabits.find((one) => one.defaultHabit);
  if (!habit) return failedReply('the desk has no habit');

  // Without the stored positions the default habit would hand out every key anew.
  const positions = await fetchHabitPositions({ habitId: habit.id, projectId }, OWN_DESK);
  if (!isSuccess(positions)) return positions;
  return { config, funcList: listFuncKeys(config), habit: { ...habit, keyPositions: positions.data ?? [] } };
}

/**
 * The enum is read backwards, from number to name. Every function starts as off here.
 */
const listFuncKeys = ({ keyFuncList = [] }: CustomConfig): PanelFuncRecord[] =>
  keyFuncList.map(({ keyMode }) => ({
    funcId: keyMode,
    funcName: ConsoleKeyCode[keyMode] ?? '',
    state: FuncKeyState.off,
  }));
