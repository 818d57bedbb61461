import { CLIENT_TYPE_HEADER, VIRTUAL_DEVICE_HOST } from '../../foundation/config/requestConstants';
import { ConfigManage, SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { randomUuid } from '../../foundation/ids/random';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { DBManager } from '../../foundation/storage/dbManager';
import { DEVICE_PORT } from '../contract/endpoint';
import type { ServiceRequestHeaders } from './deviceHeaders';

export interface SentHeaders extends ServiceRequestHeaders {
  Source: string;
  [CLIENT_TYPE_HEADER]: string;
  Requestid?: string;
  ClientType?: number;
  timeout?: number;
  'Cache-Control'?: string;
}

export const identifyPage = () => ({ Source: SOURCE_ID, [CLIENT_TYPE_HEADER]: ConfigManage.getCfg()?.runtime ?? '' });

export const identifyRequest = () => ({ ...identifyPage(), Requestid: randomUuid() });

/** Fills what the caller left empty from the current device. */
export function addressDevice(given: ServiceRequestHeaders = {}, isBound = false) {
  const current = deviceDirectory.getCurrentDevice();
  const { isLoading: _marker, ...headers } = { ClientType: 0, ...given };
  if (headers.seq === undefined) headers.seq = 0;
  if (!current) return headers;

  if (!headers.ip && !headers.port) Object.assign(headers, { ip: current.ip, port: current.port });
  headers.protocol ||= current.protocol;
  const isForeign = isBound && (headers.ip !== current.ip || Number(headers.port) !== Number(current.port));
  if (!headers.Authorization && !headers.authorization && current.token && !isForeign) {
    headers.Authorization = current.token;
  }
  return headers;
}

/** Requests to real devices never wait for the database. */
export const mayBeVirtual = ({ ip, port }: ServiceRequestHeaders) => Boolean(ip) && Number(port) !== DEVICE_PORT;

/** A virtual device shows an address of its own, and runs on this computer. */
export async function findTrueAddress(ip: string | undefined): Promise<string | undefined> {
  const virtualDevices = await DBManager.getInstance().getItem('virtualDevice');
  const isVirtual = Array.isArray(virtualDevices) && virtualDevices.some((device) => device?.ip === ip);
  return isVirtual ? VIRTUAL_DEVICE_HOST : ip;
}
