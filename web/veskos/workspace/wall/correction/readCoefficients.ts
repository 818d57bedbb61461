import * as v from 'valibot';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import { getCabinetCorrectionFile } from '../../../api/endpoints/correction';
import { atEnd } from '../../../api/stores/owners';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import type { WallScene } from '../diagram/wallScene';
import type { CorrectionTarget } from './correctionTargets';

/** The coefficients of a cabinet. One that is missing is 1. */
export interface CabinetCoefficients {
  average: number[];
  modules: Record<string, number[]>;
  /** The coefficients of the edges, by side, or by module and side. */
  seams: Record<string, number>;
}

const numbers = v.array(v.number());
const FILE = v.object({
  average: v.nullish(numbers, []),
  modules: v.nullish(v.record(v.string(), numbers), {}),
  seams: v.nullish(v.record(v.string(), v.number()), {}),
});
const UNREADABLE: Failure = { code: ReplyCode.badParameter, message: 'unreadable coefficients', data: '' };
const NONE: CabinetCoefficients = { average: [], modules: {}, seams: {} };

/** How many cabinets are read at a time. A browser opens few connections, and some must stay free. */
const AT_ONCE = 3;

let known = new Map<string, CabinetCoefficients>();

/** The known coefficients of a cabinet. An adjustment notes its new values here. */
export const coefficientsOf = ({ key }: { key: string }) => known.get(key) ?? NONE;

export const noteCoefficients = ({ key }: { key: string }, change: Partial<CabinetCoefficients>) =>
  known.set(key, { ...(known.get(key) ?? NONE), ...change });

/**
 * Forgets all known coefficients, as after a reset or an upload, and when the view opens: others may have corrected the
 * wall meanwhile.
 */
export function forgetCoefficients(): void {
  known = new Map();
}

atEnd('device', forgetCoefficients);

/** Forgets those of cabinets without power or cable. They come back with the coefficients that they had saved. */
export function forgetLostCabinets({ canvases, cabinets }: Pick<WallScene, 'canvases' | 'cabinets'>): void {
  const reached = new Set(canvases.flatMap((canvas) => (canvas.isOnline ? canvas.key : [])));
  for (const { key, canvasKey, record } of cabinets) if (!record || !reached.has(canvasKey)) known.delete(key);
}

/**
 * Reads the coefficients of these cabinets, as far as they are not known, because a step starts from the value on the
 * wall. A file that cannot be read is a failure: a step from 1 would make the cabinet jump in brightness.
 */
export async function readCoefficients(cabinets: readonly CorrectionTarget['cabinet'][]): Promise<Failure | undefined> {
  const asked = known;
  const queue = [...new Map(cabinets.filter(({ key }) => !known.has(key)).map((one) => [one.key, one])).values()];
  let failure: Failure | undefined;
  async function readNext(): Promise<void> {
    for (let cabinet = queue.pop(); cabinet && !failure; cabinet = queue.pop()) {
      const { sn, cabinetID, width, height, key } = cabinet;
      const reply = await getCabinetCorrectionFile({ cabinetId: cabinetID, x: 0, y: 0, w: width, h: height }, { sn });
      if (!isSuccess(reply)) {
        failure = reply;
        return;
      }
      const file = parse(await reply.data.text());
      if (file.success) asked.set(key, file.output);
      else failure = UNREADABLE;
    }
  }
  await Promise.all(Array.from({ length: AT_ONCE }, readNext));
  // What was read before all was forgotten may no longer be on the wall.
  return failure || asked === known ? failure : readCoefficients(cabinets);
}

const parse = (text: string) => v.safeParse(v.pipe(v.string(), v.parseJson(), FILE), text);
