import { type Endpoints, Refusal, requireText } from '../endpoint';

/** Made from the serial number, so that a token stays good over restarts of the simulator. */
export const getToken = (sn: string) => `simulated.${btoa(sn)}`;

export const LOGIN = 'POST system/auth/login';

export const loginEndpoints: Endpoints = {
  [LOGIN]({ command: { body }, settings, getDevice }) {
    const { sn } = getDevice().baseInfo;
    const password = Buffer.from(requireText(body, 'password'), 'base64').toString();
    if (requireText(body, 'username') !== 'admin' || password !== settings.password) {
      throw new Refusal('wrong user name or password');
    }
    return { token: getToken(sn) };
  },
};
