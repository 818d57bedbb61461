import { logger } from '../logging/logger';

/** Holds the page's one instance of a class: made on first use, or handed over by the code unit that started the page. */
export class SharedSlot<Instance> {
  private instance?: Instance;

  constructor(
    private readonly create: () => Instance,
    private readonly replacedWarning: string,
  ) {}

  get(): Instance {
    this.instance ??= this.create();
    return this.instance;
  }

  /** Does not create the instance. */
  peek(): Instance | undefined {
    return this.instance;
  }

  /** What was written into an earlier instance is not carried over. */
  adopt(shared: Instance | null | undefined): void {
    if (!shared) return;
    if (this.instance && this.instance !== shared) logger.warn(this.replacedWarning, { reason: 'cross-chunk-sync' });
    this.instance = shared;
  }
}
