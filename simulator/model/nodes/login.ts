import type { Endpoints } from '../../../web/veskos/api/contract/index';
import type { Handler } from '../handler';
import { refuse } from '../Refusal';

/** The token of a device. It is made from the serial number, so that it outlasts a restart of the simulator. */
export const getToken = (sn: string) => `simulated.${btoa(sn)}`;

export const logIn: Handler<Endpoints['POST system/auth/login']> = ({ body, device, machine }) => {
  const { username, password } = body;
  const isAdmin = username === 'admin' && Buffer.from(password, 'base64').toString() === machine.password;
  // Some devices list "admin" among their accounts, without a password. That is the same user.
  const isKnown =
    password !== '' && device.accounts.some((one) => one.username === username && one.password === password);
  if (!isAdmin && !isKnown) refuse('wrong user name or password');
  return { token: getToken(device.baseInfo.sn) };
};
