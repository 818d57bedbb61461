import type { SCREEN_LIFECYCLE_ENDPOINTS } from '../../../web/veskos/api/contract/screens/lifecycle';
import type { Handlers } from '../handler';
import { changeScreenDevices, createScreen, deleteScreens } from './normalScreens';
import { renameScreen } from './screenNames';
import { listNormalScreens, listScreenRecords } from './screenRecords';
import {
  changeSuperScreenMembers,
  createSuperScreen,
  deleteSuperScreens,
  listSuperScreens,
  renameSuperScreen,
} from './superScreens';

export const lifecycleHandlers: Handlers<typeof SCREEN_LIFECYCLE_ENDPOINTS> = {
  'GET screen/detail': ({ device, query }) => ({
    list: listScreenRecords(device).filter(
      ({ screenId, type }) => (query.screenId ?? screenId) === screenId && (query.screenType ?? type) === type,
    ),
  }),
  'GET vexhub/screen/normal-screen': ({ state, query: { projectId, screenType } }) => ({
    list: listNormalScreens(state, projectId).filter(({ deviceList }) =>
      deviceList.some(({ screenInfo: { type } }) => (screenType ?? type) === type),
    ),
  }),
  'GET vexhub/screen/super-screen': ({ state, query }) => ({ list: listSuperScreens(state, query.projectId) }),

  // The guid in the body is the console's placeholder. The true one comes with the reports.
  'PUT screen/create': (step) => createScreen(step, { ...step.body, snList: [step.device.baseInfo.sn] }),
  'POST vexhub/screen/normal-create': (step) => createScreen(step, step.body),
  'POST vexhub/screen/normal-update-name': (step) => renameScreen(step, step.body.guid, step.body.name),
  'POST vexhub/screen/normal-update'(step) {
    const changes = step.body.list.map(({ operationType, snList }) => ({ operationType, members: snList }));
    changeScreenDevices(step, step.body.guid, changes);
  },
  'POST vexhub/screen/normal-delete': (step) => deleteScreens(step, step.body.guidList),

  'POST vexhub/screen/super-create': (step) =>
    createSuperScreen(step, step.body.name, step.body.guidList, step.body.keyBinding),
  'POST vexhub/screen/super-update-name': (step) => renameSuperScreen(step, step.body.guid, step.body.name),
  'POST vexhub/screen/super-update'(step) {
    const changes = step.body.list.map(({ operationType, normalScreenGuidList }) => ({
      operationType,
      members: normalScreenGuidList,
    }));
    changeSuperScreenMembers(step, step.body.guid, changes);
  },
  'POST vexhub/screen/super-delete': (step) => deleteSuperScreens(step, step.body.guidList),
};
