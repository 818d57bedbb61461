import { to } from '../client/send';

// The plans of LED screens, and the sensors and relays that they work with. Plans name their device themselves.

export const getPlanList = to('GET vexhub/plan');
export const postPlan = to('POST vexhub/plan');
export const putPlan = to('PUT vexhub/plan');
export const deletePlan = to('DELETE vexhub/plan');
export const getPlanHistory = to('GET vexhub/plan/history');
export const deletePlanHistory = to('DELETE vexhub/plan/history');
export const getLightSensorList = to('GET vexhub/light-sensor');
export const putLightSensor = to('PUT vexhub/light-sensor');
export const getMultiCardList = to('GET vexhub/multi-card');
export const getRelayList = to('GET vexhub/relay');
export const putRelay = to('PUT vexhub/relay');
