import { VIRTUAL_DEVICE_HOST } from '../../foundation/config/requestConstants';
import { DBManager } from '../../foundation/storage/dbManager';
import { DEVICE_PORT } from '../contract/endpoint';
import type { ServiceRequestHeaders } from './completeHeaders';

/**
 * Says whether a request may be for a virtual device at another address than its own. Real devices are known by their
 * port, and what runs on this computer by its address, so neither waits for the page's database.
 */
export const mayBeVirtual = ({ ip, port }: ServiceRequestHeaders) =>
  Boolean(ip) && ip !== VIRTUAL_DEVICE_HOST && Number(port) !== DEVICE_PORT;

/**
 * Gives the address at which a device is reached. A virtual device shows an address of its own, but runs on this
 * computer.
 */
export async function findTrueAddress(ip: string | undefined): Promise<string | undefined> {
  const virtualDevices = await DBManager.getInstance().getItem('virtualDevice');
  const isVirtual = Array.isArray(virtualDevices) && virtualDevices.some((device) => device?.ip === ip);
  return isVirtual ? VIRTUAL_DEVICE_HOST : ip;
}
