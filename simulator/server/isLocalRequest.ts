import type { IncomingMessage } from 'node:http';

const LOOPBACK = /^(https?:\/\/)?(localhost|127(\.\d{1,3}){3})(:\d+)?$/;

/** The service lists folders and writes export files. A web site that is open on this computer must not reach that. */
export const isLocalRequest = ({ headers: { host = '', origin } }: IncomingMessage) =>
  LOOPBACK.test(host) && (origin === undefined || LOOPBACK.test(origin));
