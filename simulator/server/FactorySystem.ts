import * as v from 'valibot';

export const FACTORY_PREFIX = '/factory/';

const filled = v.pipe(v.string(), v.nonEmpty());
const login = v.object({
  employeeId: v.pipe(filled, v.regex(/^[a-z\d]+$/i)),
  location: filled,
  line: filled,
  process: filled,
  station: filled,
});
const BODIES = {
  login,
  results: v.object({
    sn: filled,
    operator: login,
    isWhole: v.boolean(),
    testResults: v.pipe(
      v.array(v.looseObject({ testKey: filled, testStatus: v.picklist([1, 2]), isPassed: v.boolean() })),
      v.minLength(1),
    ),
  }),
};

export type FactoryResults = v.InferOutput<typeof BODIES.results>;

const isKnown = (name: string): name is keyof typeof BODIES => Object.hasOwn(BODIES, name);

/** The system of the factory, to which the test tool signs in and hands its results. It keeps what it was given. */
export class FactorySystem {
  readonly results: FactoryResults[] = [];
  /** The reason for refusing whatever comes. Without one, all that is complete is taken. */
  refusal?: string;

  answer(name: string, body: unknown): object {
    if (!isKnown(name)) return { code: 404, message: `no ${name} here` };
    if (this.refusal) return { code: 1, message: this.refusal };
    const read = v.safeParse(BODIES[name], body);
    if (!read.success) return { code: 2, message: read.issues[0].message };
    if ('testResults' in read.output) this.results.push(read.output);
    return { code: 0, message: '' };
  }
}
