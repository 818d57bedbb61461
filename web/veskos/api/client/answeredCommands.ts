import { EventBus } from '../../foundation/instances/EventBus';

/** A request that a device or the service has carried out. */
export interface AnsweredCommand {
  /** Method and path, as in the endpoint table. */
  name: string;
  /** The number that its reports carry as well. */
  seq: number;
  /** The address of the device, if the request was for one. */
  ip: string | undefined;
  port: string | number | undefined;
  body: unknown;
}

/** Tells of every command that was carried out. Requests that only read are left out. */
export const answeredCommands = new EventBus<{ answered: AnsweredCommand }>();
