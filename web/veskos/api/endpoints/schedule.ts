import { send } from '../client/send';
import type { Body } from '../contract/index';

// The plans of LED screens, and the sensors and relays that they work with. Plans name their device themselves.

export const getPlanList = (sn: string) => send('GET vexhub/plan', { query: { sn }, sn });

export const postPlan = (body: Body<'POST vexhub/plan'>) => send('POST vexhub/plan', { body, sn: body[0]?.sn });

export const putPlan = (body: Body<'PUT vexhub/plan'>) => send('PUT vexhub/plan', { body, sn: body[0]?.sn });

export const deletePlan = (sn: string, id: number) => send('DELETE vexhub/plan', { body: [{ sn, id }], sn });

export const getPlanHistory = (sn: string) => send('GET vexhub/plan/history', { query: { sn }, sn });

export const deletePlanHistory = (sn: string) => send('DELETE vexhub/plan/history', { body: { sn }, sn });

export const getLightSensorList = (sn: string) => send('GET vexhub/light-sensor', { query: { sn }, sn });

export const putLightSensor = (sn: string, entries: Omit<Body<'PUT vexhub/light-sensor'>[number], 'sn'>[]) =>
  send('PUT vexhub/light-sensor', { body: entries.map((entry) => ({ ...entry, sn })), sn });

export const getMultiCardList = (sn: string) => send('GET vexhub/multi-card', { query: { sn }, sn });

export const getRelayList = (sn: string) => send('GET vexhub/relay', { query: { sn }, sn });

export const putRelay = (sn: string, entries: Omit<Body<'PUT vexhub/relay'>[number], 'sn'>[]) =>
  send('PUT vexhub/relay', { body: entries.map((entry) => ({ ...entry, sn })), sn });
