import { type DeviceTarget, send } from '../client/send';
import type { Body, Query } from '../contract/index';

export function uploadFont(file: File, device?: DeviceTarget) {
  const body = new FormData();
  body.append('file', file);
  return send('POST font/upload', { body, target: device, headers: { contentType: 'multipart/form-data' } });
}

export const deleteFont = (body: Body<'POST font/delete'>, device?: DeviceTarget) =>
  send('POST font/delete', { body, target: device });

export const searchWeatherCity = (query: Query<'GET vexhub/weather/city'>) =>
  send('GET vexhub/weather/city', { query });
