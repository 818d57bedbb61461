/*
 * Answers the requests that read habits, put one in use, and read or change which objects lie on
 * the keys of a desk. Most binding and freeing goes through listObjects, which checks the habit
 * against the configuration and fills in origins before desk.keyPositions is changed. A ready-made
 * binding in a batch skips that step and goes straight to storeBinding.
 */
import type { KEY_POSITION_ENDPOINTS } from '../../../web/veskos/api/contract/desk/keyPositions';
import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { getConfig, getHabit, listHabits, putInUse } from './configs';
import { findDesk, findDeskOwner } from './findDesk';
import { bindKey, storeBinding, unbindKey, unbindKeys } from './keyPositions';
import type { Desk } from './sections';

type Binding = Body<'POST vexhub/video-station/position/singleBinding'>;
/**
 * A Binding also fits wherever an Unbinding is asked for, which lets listObjects serve both kinds
 * of request.
 */
type Unbinding = Body<'POST vexhub/video-station/position/emptyBinding'>;

export const keyPositionHandlers: Handlers<typeof KEY_POSITION_ENDPOINTS> = {
  'GET vexhub/video-station/habit'(step) {
    const { habitId, configId, state } = step.query;
    // A filter that is left out falls back to the habit's own value, so its comparison holds. A
    // state of 0 is still a real filter, since ?? replaces only null and undefined.
    return findDesk(step).habits.filter(
      (habit) =>
        habit.id === (habitId ?? habit.id) &&
        habit.configId === (configId ?? habit.configId) &&
        habit.state === (state ?? habit.state),
    );
  },

  'GET vexhub/video-station/habit/list'(step) {
    const desk = findDesk(step);
    return { usingHabits: listHabits(desk, getConfig(desk, step.query.configId).configID) };
  },

  'PUT vexhub/video-station/habit/active'(step) {
    const { configId, habitId } = step.body;
    const desk = findDesk(step);
    putInUse(getHabitOfConfig(desk, step.body), listHabits(desk, configId));
    step.report(findDeskOwner(step), DeviceReportTag.activeHabitTag, { configId, habitId });
  },

  'GET vexhub/video-station/habit/positions'(step) {
    const desk = findDesk(step);
    const { id } = getHabit(desk, step.query.habitId);
    return desk.keyPositions.filter(({ habitId, projectId }) => habitId === id && projectId === step.query.projectId);
  },

  'POST vexhub/video-station/position/singleBinding': (step) => bindObjects(findDesk(step), step.body),

  'POST vexhub/video-station/position/mulBinding'(step) {
    for (const binding of step.body) bindObjects(findDesk(step), binding);
  },

  'POST vexhub/video-station/position/anewBinding'(step) {
    const desk = findDesk(step);
    // bindKey adds a key to those already held, so the old keys must go first. Otherwise an object
    // on key 5 that comes first in the list would end up on 5 and 1.
    unbindObjects(desk, step.body);
    for (const [at, object] of listObjects(desk, step.body).entries()) bindKey(desk, step.body, object, at + 1);
  },

  'POST vexhub/video-station/position/batchBinding'(step) {
    const desk = findDesk(step);
    for (const entry of step.body) {
      // The short form adds one key to those the object has. The whole form brings its own
      // positions, and these replace the old ones.
      if ('businessObject' in entry) bindObjects(desk, { ...entry, businessObjects: [entry.businessObject] });
      else storeBinding(desk, entry);
    }
  },

  'POST vexhub/video-station/position/clearBinding': (step) => unbindObjects(findDesk(step), step.body),
  'POST vexhub/video-station/position/emptyBinding': (step) => unbindObjects(findDesk(step), step.body),

  'DELETE vexhub/video-station/position/deleteBinding'(step) {
    const desk = findDesk(step);
    for (const object of listObjects(desk, step.body)) unbindKey(desk, step.body, object, step.body.keyPosition);
  },
};

function getHabitOfConfig(desk: Desk, { configId, habitId }: { configId: number; habitId: number }) {
  const habit = getHabit(desk, habitId);
  return habit.configId === configId ? habit : refuse(`habit ${habitId} is of another configuration`);
}

/** The objects of a request. Those that name no origin have that of the request. */
function listObjects(desk: Desk, request: Unbinding) {
  getHabitOfConfig(desk, request);
  // An empty origin counts as none here. Each object is copied, so the body of the request stays
  // as it came.
  return request.businessObjects.map((object) => ({ ...object, originId: object.originId || request.originId }));
}

/**
 * All objects of one request go to the same key. Where they share origin and tab, the last one
 * keeps it: a and b on key 3 leave b there, and a loses its binding if it had no other key.
 */
function bindObjects(desk: Desk, request: Binding): void {
  for (const object of listObjects(desk, request)) bindKey(desk, request, object, request.keyPosition);
}

function unbindObjects(desk: Desk, request: Unbinding): void {
  for (const object of listObjects(desk, request)) unbindKeys(desk, request, object);
}
