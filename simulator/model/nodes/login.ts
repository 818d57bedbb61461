import type { Endpoints } from '../../../web/veskos/api/contract/index';
import type { Handler } from '../handler';
import { refuse } from '../Refusal';

/** Made from the serial number, so that a token stays good over restarts of the simulator. */
export const getToken = (sn: string) => `simulated.${btoa(sn)}`;

export const logIn: Handler<Endpoints['POST system/auth/login']> = ({ body, device, machine }) => {
  const { username, password } = body;
  const isAdmin = username === 'admin' && Buffer.from(password, 'base64').toString() === machine.password;
  // The "admin" that some devices list is the same, and has no password in that list.
  const isKnown =
    password !== '' && device.accounts.some((one) => one.username === username && one.password === password);
  if (!isAdmin && !isKnown) refuse('wrong user name or password');
  return { token: getToken(device.baseInfo.sn) };
};
