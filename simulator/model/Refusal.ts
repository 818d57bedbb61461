import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';

/** Ends a request with a code other than 0. Nothing that it wrote or reported until then counts. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number = ReplyCode.badParameter,
  ) {
    super(message);
  }
}

export function refuse(message: string, code?: number): never {
  throw new Refusal(message, code);
}
