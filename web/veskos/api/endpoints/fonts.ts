import { to } from '../client/send';

export const uploadFont = to('POST font/upload');
export const deleteFont = to('POST font/delete');
export const searchWeatherCity = to('GET vexhub/weather/city');
