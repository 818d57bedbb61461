/*
 * Checks each POST under the prefix against the schema of its name and keeps the last valid body
 * for each name. The listener cuts the name from the URL and hands it to `take` with the body.
 * What `take` returns decides the `ErrorCode`.
 */
import type { RequestListener } from 'node:http';
import * as v from 'valibot';
import type { IsLocalRequest } from './isLocalRequest';
import { readContent } from './readContent';

const PREFIX = '/keyboard/';

const BODIES = {
  config: v.object({
    Config: v.object({
      DisplayMode: v.number(),
      Language: v.string(),
      Theme: v.string(),
      CanChangeIMELanguage: v.boolean(),
    }),
  }),
  position: v.object({ X: v.number(), Y: v.number() }),
  'display-mode': v.object({ IsTestMode: v.boolean() }),
};
type Told = { [Name in keyof typeof BODIES]?: v.InferOutput<(typeof BODIES)[Name]> };

const isKnown = (name: string): name is keyof typeof BODIES => Object.hasOwn(BODIES, name);

/** The keyboard on the screen of a hardware console. It draws nothing, and remembers what it was told last. */
export class KeyboardService {
  readonly told: Told = {};

  /** Answers requests, always with the status 200. The `ErrorCode` says whether something was done. */
  createListener =
    (isLocalRequest: IsLocalRequest): RequestListener =>
    async (request, response) => {
      if (!isLocalRequest(request)) return void response.writeHead(403).end();
      // A body that cannot be read becomes undefined, which fits no schema, so the reply is
      // `ErrorCode` 1 instead of an unhandled rejection.
      const { body } = await readContent(request).catch(() => ({ body: undefined }));
      const name = request.url?.slice(PREFIX.length) ?? '';
      // `take` stands last because it changes `told`: a GET or a foreign path must not get that
      // far.
      const isDone = request.method === 'POST' && request.url?.startsWith(PREFIX) && this.take(name, body);
      response
        .writeHead(200, { 'Content-Type': 'application/json; charset=utf-8' })
        .end(JSON.stringify({ ErrorCode: isDone ? 0 : 1 }));
    };

  private take(name: string, body: unknown): boolean {
    // `Object.hasOwn` behind `isKnown` keeps names such as `toString` from being looked up as
    // schemas.
    if (!isKnown(name) || !v.is(BODIES[name], body)) return false;
    Object.assign(this.told, { [name]: body });
    return true;
  }
}
