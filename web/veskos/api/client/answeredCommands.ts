import { EventBus } from '../../foundation/instances/EventBus';

/** A request that a device or the service has carried out. */
export interface AnsweredCommand {
  /** The method and path, as in the endpoint table. */
  name: string;
  /** The number of the request, which its reports carry too. */
  seq: number;
  /** The address of the device, if the request was for one. */
  ip: string | undefined;
  port: string | number | undefined;
  body: unknown;
}

/**
 * Tells of every command that was carried out, also by a key of the desk. Requests that only read are left out.
 */
export const answeredCommands = new EventBus<{ answered: AnsweredCommand }>();
