import type { Endpoints } from '../../../web/veskos/api/contract/index';
import type { Handler } from '../handler';
import { refuse } from '../Refusal';

/** Made from the serial number, so that a token stays good over restarts of the simulator. */
export const getToken = (sn: string) => `simulated.${btoa(sn)}`;

export const logIn: Handler<Endpoints['POST system/auth/login']> = ({ body, device, machine }) => {
  const password = Buffer.from(body.password, 'base64').toString();
  if (body.username !== 'admin' || password !== machine.password) refuse('wrong user name or password');
  return { token: getToken(device.baseInfo.sn) };
};
