/** A fault that meets requests. Without `endpoint` and `sn` it meets all of them, without `times` for ever. */
export type Fault = {
  /** Method and path, such as "GET node/summary". */
  endpoint?: string;
  sn?: string;
  times?: number;
} & (
  | { kind: 'delay'; delayMs: number }
  | { kind: 'refusal'; code: number; message?: string }
  | { kind: 'httpStatus'; status: number }
  /** The request is taken and never answered. */
  | { kind: 'drop' }
  /** The connection breaks before any answer. */
  | { kind: 'disconnect' }
  /** The request is carried out and answered, and its reports get lost. */
  | { kind: 'dropReports' }
);

const NUMBER_FIELDS: Record<Fault['kind'], string[]> = {
  delay: ['delayMs'],
  refusal: ['code'],
  httpStatus: ['status'],
  drop: [],
  disconnect: [],
  dropReports: [],
};

export function isFault(value: unknown): value is Fault {
  const fields = value as Record<string, unknown> | undefined;
  const needed = Object.entries(NUMBER_FIELDS).find(([kind]) => kind === fields?.kind)?.[1];
  return needed?.every((name) => Number.isInteger(fields?.[name])) ?? false;
}

export class FaultList {
  private faults: Fault[] = [];

  add(fault: Fault): void {
    this.faults.push({ ...fault });
  }

  clear(): void {
    this.faults = [];
  }

  /** The oldest fault that meets this request. It has one time less to go afterwards. */
  take(endpoint: string, sn: string | undefined): Fault | undefined {
    const fault = this.faults.find(
      (candidate) =>
        (candidate.times ?? 1) > 0 && (candidate.endpoint ?? endpoint) === endpoint && (candidate.sn ?? sn) === sn,
    );
    if (fault?.times) fault.times--;
    return fault;
  }
}
