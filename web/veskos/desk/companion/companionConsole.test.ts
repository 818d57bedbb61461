/*
 * Runs the companion's state against a live page with a simulated service and an IndexedDB in
 * memory. It creates one configuration with the companion's key and one without, then reads the
 * store after each request. The steps build on each other: what an earlier one stored is what the
 * restart finds later.
 */
import 'fake-indexeddb/auto';
import { expect, onTestFinished, test } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { openReply } from '../../api/changes/openReply';
import { isSuccess } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { createCustomKeyConfig, getVideoStationKeyActiveCustom } from '../../api/endpoints/stationRequests';
import { ConfigAddType, ConsoleDeviceModel, CompanionConsoleState as State } from '../../foundation/enums/deskConfig';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import {
  COMPANION_CONSOLE_KEY_MODE,
  followCompanionConsoleState,
  getReqGetCompanionConsoleState,
  useCompanionConsoleStore,
} from './companionConsole';

/**
 * Reads the store anew on each call, so that expect.poll can wait for a change.
 */
const readState = () => useCompanionConsoleStore.getState().companionConsoleUIState;

test('the companion shows what the configuration of the desk says, also after a restart of the page', async () => {
  const { service } = await startLivePage({ waits: false });
  onTestFinished(() => useCompanionConsoleStore.setState(useCompanionConsoleStore.getInitialState(), true));
  // The standard configuration serves as a template, so that the new ones are complete and differ
  // just in their name and keys.
  const standard = await getVideoStationKeyActiveCustom({ deviceModel: ConsoleDeviceModel.pc }, OWN_DESK);
  if (!isSuccess(standard)) expect.unreachable();
  const createConfig = async (configName: string, keyFuncList: CustomConfig['keyFuncList']) => {
    const body = { ...standard.data, addType: ConfigAddType.create, configName, keyFuncList };
    const reply = openReply(await createCustomKeyConfig(body, OWN_DESK));
    return isSuccess(reply) ? reply.data.configID : expect.unreachable(reply.message);
  };
  // The key's status is what the store must take over. A configuration that lacks this key means
  // closed.
  const companion = { keyMode: COMPANION_CONSOLE_KEY_MODE, eventCmdList: [], keyStatus: State.active };

  const withCompanion = await createConfig('With', [companion]);
  await getReqGetCompanionConsoleState(withCompanion, OWN_DESK);
  expect(readState()).toBe(State.active);
  await getReqGetCompanionConsoleState(-1, OWN_DESK);
  expect(readState()).toBe(State.active);

  // Sets the page's state alone and leaves the database as it is, where active is still stored.
  // Following must bring that back, as after a restart.
  useCompanionConsoleStore.setState({ companionConsoleUIState: State.close });
  onTestFinished(followCompanionConsoleState());
  await expect.poll(readState).toBe(State.active);
  const without = await createConfig('Without', []);
  await getReqGetCompanionConsoleState(without, OWN_DESK);
  expect(readState()).toBe(State.close);

  // The answer about the configuration before comes late.
  const endpoint = 'GET vexhub/video-station/key/custom';
  // Holds back just one answer, that of the first request. It says active but arrives about 100 ms
  // after the one that says closed, so it must be dropped.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const late = getReqGetCompanionConsoleState(withCompanion, OWN_DESK);
  await Promise.all([late, getReqGetCompanionConsoleState(without, OWN_DESK)]);
  expect(readState()).toBe(State.close);
});
